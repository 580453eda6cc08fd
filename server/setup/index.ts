/*
 * Gathers modules of this folder into one list for whoever imports it. A new module has to be both
 * imported and added to the array.
 */
import * as figures from './figures.ts'
import * as jobs from './jobs.ts'
import * as masters from './masters.ts'
import * as newsletters from './newsletters.ts'
import * as newYear from './newYear.ts'
import * as pickLists from './pickLists.ts'
import * as removals from './removals.ts'
import * as rules from './rules.ts'
import * as setup from './setup.ts'
import * as sms from './sms.ts'
import * as usage from './usage.ts'

export default [figures, jobs, masters, newYear, newsletters, pickLists, removals, rules, setup, sms, usage]
