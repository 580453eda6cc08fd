import { call } from '../../core/service/connection.ts'
import { SwipeReportPage } from './SwipeReportPage.tsx'

export default function IdReport2() {
  return (
    <SwipeReportPage
      title="Swipe In Reports - Staff"
      of="Staff"
      make={range => call('idreport2', range)}
      person={[
        ['ID', employee => employee.teacherID],
        ['Emp\nID', employee => employee.empID],
        ['Name', employee => employee.teacherName],
      ]}
    />
  )
}
