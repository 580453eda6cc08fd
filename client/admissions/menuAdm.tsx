import { entry, menuPage } from '../kit/MenuPage.tsx'

export default menuPage('Admissions Management', 'Menu', () => [
  entry('menuAdm_1', '/admissionoption'),
  entry('menuAdm_2', '/AdmissionReport'),
  entry(['Admission Excel', 'Get Admission Application in Excel format for all years.'], '/AdmissionExcel'),
])
