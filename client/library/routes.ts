/*
 * Lists the paths of the library and the gate, with the screen each one opens and who may open it.
 * The screen names are keys of Screens in screens.ts.
 */
import { admin } from '../../contract/access.ts'
import { gatekeepers, librarians } from '../../contract/library/roles.ts'
import { page, pair, type Route } from '../core/navigation/route.ts'

/**
 * '/gateRec' and '/gateRecDetail' open the same screen, but only the first is a pair, with
 * schlHome at its left. '/libForAll' names a feature instead of roles.
 */
export const routes: Route[] = [
  pair('/libForAll', { perhaps: 'record', left: 'schlHome', screen: 'libBookListAll', feature: 'library' }),
  page('/mlibrary', { screen: 'menuLibrary', who: librarians }),
  page('/libBookLibrary', { screen: 'libBookList', who: librarians }),
  page('/libBookListExcel', { screen: 'libBookListExcel', who: librarians }),
  page('/libBookLoad', { screen: 'inputsLibBook', who: librarians }),
  page('/libBookAge', { screen: 'libBookAgeRep', who: librarians }),
  page('/libBookReq', { screen: 'libBookReqRep', who: librarians }),
  page('/libBookJobs', { screen: 'libBookJobs', who: librarians }),

  pair('/gateRec', { left: 'schlHome', screen: 'gateRec', who: gatekeepers, otherwise: 'refused' }),
  page('/gateRecAdd', { screen: 'gateRecAdd', who: gatekeepers }),
  page('/gateRecDetail', { screen: 'gateRec', who: gatekeepers }),
  page('/gateRegisterReport', { screen: 'gateExcel', who: admin }),
]
