import { office } from '../../contract/admissions/roles.ts'
import { type MenuGroup, menuPage } from '../kit/MenuPage.tsx'

/** Also for the top bar. */
export const groups = (): MenuGroup[] => [
  {
    title: 'Admissions',
    heldBy: office,
    shownBy: 'admissionsMenu',
    entries: [
      ['menuAdm_1', '/admissionoption', 'Admission Options'],
      ['menuAdm_2', '/AdmissionReport', 'Admissions Report'],
      [
        ['Admission Excel', 'Get Admission Application in Excel format for all years.'],
        '/AdmissionExcel',
        'Admissions Excel',
      ],
    ],
  },
]

export default menuPage('Admissions Management', 'Menu', groups)
