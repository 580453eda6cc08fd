/**
 * Names the screens of this area for the type checker. It is types alone, so the `import` in it
 * loads nothing at run time.
 */
export interface Screens {
  menuReports: typeof import('./menuReports.tsx')
  appRep: 'to come'
  repTabularSMS: 'to come'
  repTabularStudent: 'to come'
  repTabularStudentAdd: 'to come'
  repTabularStudentLeft: 'to come'
  stdSumm: 'to come'
  stdIndex: 'to come'
  repTabularTeacher: 'to come'
  empSumm: 'to come'
  empIndex: 'to come'
  repTabularClassStd: 'to come'
  repTabularClassTeach: 'to come'
  clsSumm: 'to come'
  clsReps: 'to come'
  clsIdRep: 'to come'
  clsReports: 'to come'
}
