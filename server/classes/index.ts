/*
 * Gathers the modules of the classes feature into one list for export.
 */
import * as classes from './classes.ts'
import * as enrolment from './enrolment.ts'
import * as membership from './members/membership.ts'
import * as moving from './moving.ts'
import * as rules from './rules.ts'

export default [classes, enrolment, membership, moving, rules]
