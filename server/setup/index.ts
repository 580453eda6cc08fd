import * as classes from './classes.ts'
import * as classSheets from './classSheets.ts'
import * as enrolment from './enrolment.ts'
import * as figures from './figures.ts'
import * as jobs from './jobs.ts'
import * as masterSheets from './masterSheets.ts'
import * as masters from './masters.ts'
import * as membership from './members/membership.ts'
import * as newsletters from './newsletters.ts'
import * as pickLists from './pickLists.ts'
import * as removals from './removals.ts'
import * as rules from './rules.ts'
import * as setup from './setup.ts'
import * as sms from './sms.ts'
import * as usage from './usage.ts'

export default [
  classSheets,
  classes,
  enrolment,
  figures,
  jobs,
  masterSheets,
  masters,
  membership,
  newsletters,
  pickLists,
  removals,
  rules,
  setup,
  sms,
  usage,
]
