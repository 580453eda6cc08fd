import * as exported from './export.ts'
import * as people from './people.ts'
import * as rules from './rules.ts'
import tags from './tags/index.ts'
import * as uploads from './uploads.ts'

export default [people, rules, uploads, exported, ...tags]
