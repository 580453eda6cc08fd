/*
 * Lists the ways into student attendance: taking it, the dashboard and the reports, each with its
 * route.
 */
import { menuPage } from '../kit/MenuPage.tsx'

export default menuPage('Student Attendance Management', 'Manage & Analyse Attendance for Students', () => ({
  title: 'Attendance',
  entries: [
    ['menuAttend_1', '/admAttendence', 'Take Attendance'],
    ['menuAttend_2', '/repAdminAbs', 'Dashboard'],
    ['menuAttend_4', '/repAdminAbsReport', 'Reports'],
  ],
}))
