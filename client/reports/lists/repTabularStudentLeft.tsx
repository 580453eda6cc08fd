/*
 * Lists students who left, with their old classes, from `repTabularStudentLeftData`.
 */
import { call } from '../../core/service/connection.ts'
import { leftStudents } from './columns.ts'
import { listPage } from './ListPage.tsx'

export default listPage('Left Student List', leftStudents, school => call('repTabularStudentLeftData', school))
