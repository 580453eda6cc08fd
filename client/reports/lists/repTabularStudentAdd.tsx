import { call } from '../../core/connection.ts'
import { contacts } from './columns.ts'
import { listPage } from './ListPage.tsx'

export default listPage('Student Contact List', contacts, school => call('repTabularStudentAddData', school))
