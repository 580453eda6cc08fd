/*
 * Gathers the wellbeing modules into one list, so that their rules, methods and publications can
 * be registered together.
 */
import * as answering from './campaigns/answering.ts'
import * as managing from './campaigns/managing.ts'
import * as campaignRules from './campaigns/rules.ts'
import * as checkIns from './checkIns.ts'
import * as help from './help.ts'
import * as reports from './reports.ts'

export default [campaignRules, managing, answering, checkIns, help, reports]
