/*
 * Gathers the four parts of the meetings for the feature list.
 */
import * as feedback from './feedback.ts'
import * as oneOnOne from './oneOnOne.ts'
import * as ptm from './ptm.ts'
import * as ptmReports from './ptmReports.ts'

export default [feedback, oneOnOne, ptm, ptmReports]
