/*
 * Builds the inventory menu, shown by the stockMenu setting: its entries lead to pages, except
 * that Reconcile Stock carries stockJob and so stands for a job, not an address.
 */
import { menuPage } from '../kit/MenuPage.tsx'
import { stockJob } from './jobs.ts'

export default menuPage('Inventory Tracking', 'Menu', () => ({
  title: 'Inventory',
  shownBy: 'stockMenu',
  entries: [
    ['menuInv_1', '/invcode', 'Inventory Code'],
    ['menuInv_2', '/inputdata/54', 'Pack Definition'],
    ['menuInv_3', '/inputdata/52', 'Incoming Inventory'],
    ['menuInv_4', '/inputdata/53', 'Outgoing Inventory'],
    ['menuInv_5', '/invMasterReport', 'Stock Status'],
    ['menuInv_6', stockJob, 'Reconcile Stock'],
    ['menuInv_7', '/invOut', 'Out Entry'],
  ],
}))
