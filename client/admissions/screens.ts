export interface Screens {
  menuAdm: typeof import('./menuAdm.tsx')
  applyadmission: 'to come'
  admitEnter: 'to come'
  admissionOne: 'to come'
  AdmissionStage1: 'to come'
  admissionOption: 'to come'
  admissionReport: 'to come'
  admissionExcel: 'to come'
}
