/*
 * Gathers the three admissions modules into one list, exported by default.
 */
import * as applications from './applications.ts'
import * as rules from './rules.ts'
import * as stages from './stages.ts'

export default [applications, rules, stages]
