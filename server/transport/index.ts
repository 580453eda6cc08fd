/*
 * Gathers the modules of the transport feature in one list: a module takes part through it only
 * once it is both imported and added to the array.
 */
import * as fleet from './fleet.ts'
import * as news from './news.ts'
import * as passages from './passages.ts'
import * as pickUps from './pickUps.ts'
import * as reports from './reports.ts'
import * as routes from './routes.ts'
import * as rules from './rules.ts'
import * as sheets from './sheets.ts'
import * as standIn from './standIn.ts'
import * as stops from './stops.ts'
import * as tracking from './tracking.ts'

export default [fleet, news, passages, pickUps, reports, routes, rules, sheets, standIn, stops, tracking]
