import { menuPage } from '../kit/MenuPage.tsx'

export default menuPage('Student Attendance Management', 'Manage & Analyse Attendance for Students', () => [
  ['menuAttend_1', '/admAttendence'],
  ['menuAttend_2', '/repAdminAbs'],
  ['menuAttend_4', '/repAdminAbsReport'],
])
