import { allowed } from '../core/person/session.ts'
import { menuPage } from '../kit/MenuPage.tsx'
import { feeJob } from './jobs.ts'

export default menuPage('Fee Management', 'Menu', () => [
  ['menuFee_1', '/feetemplate'],
  ['menuFee_2', '/feemgmt'],
  ['menuFee_3', feeJob],
  ['menuFee_5', '/inputdata/11'],
  ['menuFee_6', '/inputdata/5', allowed(['admin'])],
  ['menuFee_7', '/feeRep'],
])
