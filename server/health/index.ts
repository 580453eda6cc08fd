/*
 * Gathers the health modules into one list for the server.
 */
import * as checkUps from './checkUps.ts'
import * as events from './events.ts'
import * as summary from './summary.ts'

export default [checkUps, events, summary]
