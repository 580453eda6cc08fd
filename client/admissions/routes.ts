/*
 * Lists the addresses of the admission screens and ties them to whoever they are meant for. The
 * applicants' pages are open to anyone and belong to a school, while the office pages name office.
 * Each screen name is a key of Screens, and two addresses lead to admitEnter.
 */
import { office } from '../../contract/admissions/roles.ts'
import { inLayout, page, type Route } from '../core/navigation/route.ts'

export const routes: Route[] = [
  // Applicants have no account.
  inLayout('basicLayout9', '/applyadmission/:school', { screen: 'applyadmission', who: 'anyone', ofSchool: true }),
  inLayout('basicLayout9', '/admitEnter', { screen: 'admitEnter', who: 'anyone', ofSchool: true }),
  page('/admissionOne/:number/:record', { screen: 'admissionOne', who: 'anyone', ofSchool: true }),
  page('/AdmissionStage1', { screen: 'admitEnter' }),

  page('/madm', { screen: 'menuAdm', who: office }),
  page('/admissionoption', { screen: 'admissionOption', who: office }),
  page('/AdmissionReport', { screen: 'admissionReport', who: office }),
  page('/AdmissionExcel', { screen: 'admissionExcel', who: office }),
]
