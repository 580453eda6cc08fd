import { call } from '../../core/service/connection.ts'
import { SwipeReportPage } from './SwipeReportPage.tsx'

export default function IdReport1() {
  return (
    <SwipeReportPage
      title="Swipe In Reports - Students"
      of="Student"
      make={range => call('idreport1', range)}
      person={[
        ['ID', student => student.studentID],
        ['Admission\nNo', student => student.admissionNo],
        ['Name', student => student.studentName],
        ['Groups', student => student.cls],
      ]}
    />
  )
}
