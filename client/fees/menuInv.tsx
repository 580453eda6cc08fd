import { stockJob } from '../core/jobs.ts'
import { entry, menuPage } from '../kit/MenuPage.tsx'

export default menuPage('Inventory Tracking', 'Menu', () => [
  entry('menuInv_1', '/invcode'),
  entry('menuInv_2', '/inputdata/54'),
  entry('menuInv_3', '/inputdata/52'),
  entry('menuInv_4', '/inputdata/53'),
  entry('menuInv_5', '/invMasterReport'),
  entry('menuInv_6', stockJob),
  entry('menuInv_7', '/invOut'),
])
