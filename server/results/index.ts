/*
 * Gathers the modules of results into one default list, for whoever puts the server together from
 * such parts.
 */
import * as analytics from './analytics.ts'
import * as loadedMarks from './loadedMarks.ts'
import * as markSheets from './markSheets.ts'
import * as resultSheets from './resultSheets.ts'
import * as standing from './standing.ts'
import * as summaries from './summaries.ts'
import * as terms from './terms.ts'

export default [analytics, loadedMarks, markSheets, resultSheets, standing, summaries, terms]
