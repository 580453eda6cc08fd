/*
 * Lists classes with their terms, subjects and teachers, from `repTabularClassTeachData`.
 */
import { call } from '../../core/service/connection.ts'
import { classTeachers } from './columns.ts'
import { listPage } from './ListPage.tsx'

export default listPage('Class - Teacher List', classTeachers, school => call('repTabularClassTeachData', school))
