import { menuPage } from '../kit/MenuPage.tsx'
import { stockJob } from './jobs.ts'

export default menuPage('Inventory Tracking', 'Menu', () => [
  ['menuInv_1', '/invcode'],
  ['menuInv_2', '/inputdata/54'],
  ['menuInv_3', '/inputdata/52'],
  ['menuInv_4', '/inputdata/53'],
  ['menuInv_5', '/invMasterReport'],
  ['menuInv_6', stockJob],
  ['menuInv_7', '/invOut'],
])
