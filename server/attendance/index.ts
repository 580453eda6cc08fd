import * as attendance from './attendance.ts'
import * as rules from './rules.ts'

export default [attendance, rules]
