/*
 * Lists classes with their students, using the rows of `repTabularClassStdData`.
 */
import { call } from '../../core/service/connection.ts'
import { classStudents } from './columns.ts'
import { listPage } from './ListPage.tsx'

export default listPage('Class - Student List', classStudents, school => call('repTabularClassStdData', school))
