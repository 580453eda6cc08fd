import { type MenuGroup, menuPage } from '../kit/MenuPage.tsx'

/** Also for the top bar. */
export const groups = (): MenuGroup[] => [
  {
    title: 'Attendance',
    entries: [
      ['menuAttend_1', '/admAttendence', 'Take Attendance'],
      ['menuAttend_2', '/repAdminAbs', 'Dashboard'],
      ['menuAttend_4', '/repAdminAbsReport', 'Reports'],
    ],
  },
]

export default menuPage('Student Attendance Management', 'Manage & Analyse Attendance for Students', groups)
