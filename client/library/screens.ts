/**
 * Ties each screen's name to the type of its module. These are type imports, which leave nothing
 * in the running program, so no screen is loaded by them. All keys but gateRecDetailUpd serve as a
 * screen in routes.ts.
 */
export interface Screens {
  menuLibrary: typeof import('./menuLibrary.tsx')
  libBookListAll: typeof import('./books/libBookListAll.tsx')
  libBookList: typeof import('./books/libBookList.tsx')
  libBookListExcel: typeof import('./books/libBookListExcel.tsx')
  inputsLibBook: typeof import('./books/inputsLibBook.tsx')
  libBookAgeRep: typeof import('./books/libBookAgeRep.tsx')
  libBookReqRep: typeof import('./books/libBookReqRep.tsx')
  libBookJobs: typeof import('./books/libBookJobs.tsx')
  gateRec: typeof import('./gate/gateRec.tsx')
  gateRecAdd: typeof import('./gate/gateRecAdd.tsx')
  gateRecDetailUpd: typeof import('./gate/gateRecDetailUpd.tsx')
  gateExcel: typeof import('./gate/gateExcel.tsx')
}
