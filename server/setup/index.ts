import * as classSheets from './classSheets.ts'
import * as figures from './figures.ts'
import * as masterSheets from './masterSheets.ts'
import * as masters from './masters.ts'
import * as membership from './membership.ts'
import * as pickLists from './pickLists.ts'
import * as rules from './rules.ts'
import * as setup from './setup.ts'

export default [figures, masters, masterSheets, membership, pickLists, rules, setup, classSheets]
