import { office } from '../../contract/admissions/roles.ts'
import { inLayout, page, panel, type Route } from '../core/navigation/route.ts'

export const routes: Route[] = [
  // Applicants have no account.
  inLayout('basicLayout9', '/applyadmission/:school', { screen: 'applyadmission', who: 'anyone', ofSchool: true }),
  inLayout('basicLayout9', '/admitEnter', { screen: 'admitEnter', who: 'anyone', ofSchool: true }),
  panel('/admissionOne/:number/:record', { screen: 'admissionOne', who: 'anyone', ofSchool: true }),
  panel('/AdmissionStage1', { screen: 'admitEnter' }),

  panel('/madm', { screen: 'menuAdm', who: office }),
  panel('/admissionoption', { screen: 'admissionOption', who: office }),
  page('/AdmissionReport', { screen: 'admissionReport', who: office }),
  page('/AdmissionExcel', { screen: 'admissionExcel', who: office }),
]
