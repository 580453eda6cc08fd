/*
 * Puts the diary modules into one list, so that an importer gets the exports of each together.
 */
import * as appraisals from './appraisals.ts'
import * as badges from './badges.ts'
import * as entries from './entries.ts'
import * as notes from './notes.ts'
import * as points from './points.ts'
import * as praise from './praise.ts'
import * as report from './report.ts'

export default [appraisals, badges, entries, notes, points, praise, report]
