/*
 * Lists students with their details and contacts, from `repTabularStudent1Data`.
 */
import { call } from '../../core/service/connection.ts'
import { students } from './columns.ts'
import { listPage } from './ListPage.tsx'

export default listPage('Student List', students, school => call('repTabularStudent1Data', school))
