/*
 * Gathers the four message modules into one list for export.
 */
import * as feed from './feed.ts'
import * as messages from './messages.ts'
import * as refusals from './refusals.ts'
import * as rules from './rules.ts'

export default [feed, messages, refusals, rules]
