import { _ } from '../core/texts/index.ts'
import { entry, menuPage } from '../kit/MenuPage.tsx'

export default menuPage('Student Attendance Management', 'Manage & Analyse Attendance for Students', () => [
  entry(
    [_('menuAttend_1', 'Class Attendance'), _('menuAttend_1t', 'Take class attendance centrally')],
    '/admAttendence',
  ),
  entry(
    [_('menuAttend_2', 'Absence Dashboard'), _('menuAttend_2t', 'Take out Absence reports, Analytics on Absence')],
    '/repAdminAbs',
  ),
  entry(
    [_('menuAttend_4', 'Attendance Reports'), _('menuAttend_4t', 'Reports classwise attendace, Classes (All)')],
    '/repAdminAbsReport',
  ),
])
