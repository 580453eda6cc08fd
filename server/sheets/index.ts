/*
 * Gathers three sibling modules into one list, the default export.
 */
import * as classLists from './classLists.ts'
import * as classSheets from './classSheets.ts'
import * as masterSheets from './masterSheets.ts'

export default [classLists, classSheets, masterSheets]
