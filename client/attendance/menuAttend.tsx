import { entry, menuPage } from '../kit/MenuPage.tsx'

export default menuPage('Student Attendance Management', 'Manage & Analyse Attendance for Students', () => [
  entry('menuAttend_1', '/admAttendence'),
  entry('menuAttend_2', '/repAdminAbs'),
  entry('menuAttend_4', '/repAdminAbsReport'),
])
