import { management } from '../../contract/access.ts'
import { pair, panel, type Route } from '../core/router.ts'

const librarians = ['admin', 'librarian'] as const
const gate = ['receptionist', ...management] as const

export const routes: Route[] = [
  pair('/libForAll', { left: 'schlHome', screen: 'libBookListAll' }),
  panel('/mlibrary', { screen: 'menuLibrary', who: librarians }),
  panel('/libBookLibrary', { screen: 'libBookList', who: librarians }),
  panel('/libBookListExcel', { screen: 'libBookListExcel', who: librarians }),
  panel('/libBookLoad', { screen: 'inputsLibBook', who: librarians }),
  panel('/libBookAge', { screen: 'libBookAgeRep', who: librarians }),
  panel('/libBookReq', { screen: 'libBookReqRep', who: librarians }),
  panel('/libBookJobs', { screen: 'libBookJobs', who: librarians }),

  pair('/gateRec', { left: 'schlHome', screen: 'gateRec', who: gate, otherwise: 'refused' }),
  panel('/gateRecAdd', { screen: 'gateRecAdd', who: gate }),
  panel('/gateRecDetail', { screen: 'gateRec', who: gate }),
  panel('/gateRegisterReport', { screen: 'gateExcel', who: ['admin'] }),
]
