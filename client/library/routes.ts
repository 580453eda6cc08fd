import { admin } from '../../contract/access.ts'
import { gatekeepers, librarians } from '../../contract/library/roles.ts'
import { pair, panel, type Route } from '../core/navigation/route.ts'

export const routes: Route[] = [
  pair('/libForAll', { perhaps: 'record', left: 'schlHome', screen: 'libBookListAll', feature: 'library' }),
  panel('/mlibrary', { screen: 'menuLibrary', who: librarians }),
  panel('/libBookLibrary', { screen: 'libBookList', who: librarians }),
  panel('/libBookListExcel', { screen: 'libBookListExcel', who: librarians }),
  panel('/libBookLoad', { screen: 'inputsLibBook', who: librarians }),
  panel('/libBookAge', { screen: 'libBookAgeRep', who: librarians }),
  panel('/libBookReq', { screen: 'libBookReqRep', who: librarians }),
  panel('/libBookJobs', { screen: 'libBookJobs', who: librarians }),

  pair('/gateRec', { left: 'schlHome', screen: 'gateRec', who: gatekeepers, otherwise: 'refused' }),
  panel('/gateRecAdd', { screen: 'gateRecAdd', who: gatekeepers }),
  panel('/gateRecDetail', { screen: 'gateRec', who: gatekeepers }),
  panel('/gateRegisterReport', { screen: 'gateExcel', who: admin }),
]
