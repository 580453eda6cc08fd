/*
 * The swipe report page for staff: ranges go to `idreport2`, and three columns identify an
 * employee.
 */
import { call } from '../../core/service/connection.ts'
import { swipeReport } from './SwipeReportPage.tsx'

export default swipeReport({
  title: 'Swipe In Reports - Staff',
  of: 'Staff',
  make: range => call('idreport2', range),
  person: [
    ['ID', employee => employee.teacherID],
    ['Emp\nID', employee => employee.empID],
    ['Name', employee => employee.teacherName],
  ],
})
