import * as people from './people.ts'
import * as rules from './rules.ts'
import * as uploads from './uploads.ts'

export default [people, rules, uploads]
