import { _ } from '../core/texts/index.ts'
import { entry, menuPage } from '../kit/MenuPage.tsx'

export default menuPage('Admissions Management', 'Menu', () => [
  entry(
    [_('menuAdm_1', 'Admission Options'), _('menuAdm_1t', 'Define Admission Site and select options for admissions')],
    '/admissionoption',
  ),
  entry(
    [
      _('menuAdm_2', 'Manage Admissions'),
      _('menuAdm_2t', 'Check Admission applications and manage the workflow of applications'),
    ],
    '/AdmissionReport',
  ),
  entry(['Admission Excel', 'Get Admission Application in Excel format for all years.'], '/AdmissionExcel'),
])
