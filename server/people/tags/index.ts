/*
 * Gathers the five tag modules, as whole namespaces, into one list.
 */
import * as provider from './provider.ts'
import * as sheets from './sheets.ts'
import * as swipes from './swipes.ts'
import * as tags from './tags.ts'
import * as tracking from './tracking.ts'

export default [provider, sheets, swipes, tags, tracking]
