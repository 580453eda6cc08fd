/*
 * Lists how students and their contacts are reached, from `repTabularStudentAddData`.
 */
import { call } from '../../core/service/connection.ts'
import { contacts } from './columns.ts'
import { listPage } from './ListPage.tsx'

export default listPage('Student Contact List', contacts, school => call('repTabularStudentAddData', school))
