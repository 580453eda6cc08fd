import { menuPage } from '../kit/MenuPage.tsx'

export default menuPage('Admissions Management', 'Menu', () => [
  ['menuAdm_1', '/admissionoption'],
  ['menuAdm_2', '/AdmissionReport'],
  [['Admission Excel', 'Get Admission Application in Excel format for all years.'], '/AdmissionExcel'],
])
