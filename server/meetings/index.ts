import * as meetings from './meetings.ts'
import * as rules from './rules.ts'

export default [meetings, rules]
