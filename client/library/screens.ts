export interface Screens {
  menuLibrary: typeof import('./menuLibrary.tsx')
  libBookListAll: 'to come'
  libBookList: 'to come'
  libBookListExcel: 'to come'
  inputsLibBook: 'to come'
  libBookAgeRep: 'to come'
  libBookReqRep: 'to come'
  libBookJobs: 'to come'
  gateRec: 'to come'
  gateRecAdd: 'to come'
  gateRecDetail: 'to come'
  gateExcel: 'to come'
}
