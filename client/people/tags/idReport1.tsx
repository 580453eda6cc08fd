/*
 * The swipe report page for students: ranges go to `idreport1`, and four columns tell who a
 * student is.
 */
import { call } from '../../core/service/connection.ts'
import { swipeReport } from './SwipeReportPage.tsx'

export default swipeReport({
  title: 'Swipe In Reports - Students',
  of: 'Student',
  make: range => call('idreport1', range),
  person: [
    ['ID', student => student.studentID],
    ['Admission\nNo', student => student.admissionNo],
    ['Name', student => student.studentName],
    ['Groups', student => student.cls],
  ],
})
