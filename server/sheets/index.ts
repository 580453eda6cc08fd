import * as classLists from './classLists.ts'
import * as classSheets from './classSheets.ts'
import * as masterSheets from './masterSheets.ts'
import * as outdated from './outdated.ts'

export default [classLists, classSheets, masterSheets, outdated]
