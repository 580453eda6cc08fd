import { office } from '../../contract/admissions/roles.ts'
import { inLayout, page, panel, type Route, schoolIn } from '../core/navigation/route.ts'

export const routes: Route[] = [
  // Applicants have no account.
  inLayout('basicLayout9', '/applyadmission/:_id', {
    screen: 'applyadmission',
    who: 'anyone',
    set: at => ({ school: schoolIn(at) }),
  }),
  inLayout('basicLayout9', '/admitEnter', {
    screen: 'admitEnter',
    who: 'anyone',
    set: ({ query }) => (query.s ? { school: query.s.toUpperCase() } : {}),
  }),
  panel('/admissionOne/:id/:nt', {
    screen: 'admissionOne',
    who: 'anyone',
    set: ({ params }) => ({ AdmissionsR: params.id, AdmissionsIR: params.nt }),
  }),
  panel('/AdmissionStage1', { screen: 'admitEnter' }),

  panel('/madm', { screen: 'menuAdm', who: office }),
  panel('/admissionoption', { screen: 'admissionOption', who: office, set: { ssele: undefined } }),
  page('/AdmissionReport', { screen: 'admissionReport', who: office }),
  page('/AdmissionExcel', { screen: 'admissionExcel', who: office }),
]
