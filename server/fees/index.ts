/*
 * Gathers the fee modules into one list, each as a whole namespace with all that it exports, such
 * as `rules`, `methods`, `publications` or `pages`.
 */
import * as desk from './desk.ts'
import * as guards from './guards.ts'
import * as inventory from './inventory.ts'
import * as handOff from './online/handOff.ts'
import * as orders from './online/orders.ts'
import * as settling from './online/settling.ts'
import * as trialGateway from './online/trialGateway.ts'
import * as owes from './owes.ts'
import * as reminders from './reminders.ts'
import * as reported from './reported.ts'
import * as reports from './reports.ts'
import * as repricing from './repricing.ts'
import * as rules from './rules.ts'
import * as sheets from './sheets.ts'
import * as templates from './templates.ts'
import * as uniform from './uniform.ts'

/**
 * A module takes part only if it is both imported above and named here.
 */
export default [
  rules,
  templates,
  guards,
  desk,
  owes,
  orders,
  handOff,
  settling,
  trialGateway,
  repricing,
  reported,
  reports,
  reminders,
  uniform,
  inventory,
  sheets,
]
