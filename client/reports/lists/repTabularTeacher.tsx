/*
 * Lists employees, using the `employees` columns and the rows of `repTabularteacher1Data`.
 */
import { call } from '../../core/service/connection.ts'
import { employees } from './columns.ts'
import { listPage } from './ListPage.tsx'

export default listPage('Employee List', employees, school => call('repTabularteacher1Data', school))
