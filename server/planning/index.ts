import * as planning from './planning.ts'
import * as rules from './rules.ts'

export default [planning, rules]
