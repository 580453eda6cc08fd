/**
 * Maps the name of each admission screen to the type of its module; typeof import works on types
 * alone, so nothing is loaded here.
 */
export interface Screens {
  menuAdm: typeof import('./menuAdm.tsx')
  applyadmission: typeof import('./applyadmission.tsx')
  admitEnter: typeof import('./admitEnter.tsx')
  admissionOne: typeof import('./admissionOne.tsx')
  admissionOption: typeof import('./admissionOption.tsx')
  admissionReport: typeof import('./admissionReport.tsx')
  admissionExcel: typeof import('./admissionExcel.tsx')
}
