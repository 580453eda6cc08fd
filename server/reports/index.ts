/*
 * Gathers the report modules, each with all that it exports, into one list.
 */
import * as classes from './classes.ts'
import * as idCards from './idCards.ts'
import * as lists from './lists.ts'
import * as missing from './missing.ts'
import * as summaries from './summaries.ts'

export default [classes, idCards, lists, missing, summaries]
