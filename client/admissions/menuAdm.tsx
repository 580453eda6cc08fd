/*
 * Builds the admissions menu with menuPage: three links, each with its address and text, under one
 * title and with office named as the holder.
 */
import { office } from '../../contract/admissions/roles.ts'
import { menuPage } from '../kit/MenuPage.tsx'

export default menuPage('Admissions Management', 'Menu', () => ({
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
}))
