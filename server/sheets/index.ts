import * as classSheets from './classSheets.ts'
import * as masterSheets from './masterSheets.ts'

export default [classSheets, masterSheets]
