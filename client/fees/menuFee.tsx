import { feeJob } from '../core/jobs.ts'
import { entry, menuPage } from '../kit/MenuPage.tsx'

export default menuPage('Fee Management', 'Menu', () => [
  entry('menuFee_1', '/feetemplate'),
  entry('menuFee_2', '/feemgmt'),
  entry('menuFee_3', feeJob),
  entry('menuFee_5', '/inputdata/11'),
  entry('menuFee_6', '/inputdata/5'),
  entry('menuFee_7', '/feeRep'),
])
