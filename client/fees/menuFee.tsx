/*
 * Builds the fee menu for those who hold feeOffice: its entries open pages, except for one that
 * carries feeJob itself, and the Fee-Template entry is narrowed further to admin.
 */
import { admin } from '../../contract/access.ts'
import { feeOffice } from '../../contract/fees/roles.ts'
import { menuPage } from '../kit/MenuPage.tsx'
import { feeJob } from './jobs.ts'

export default menuPage('Fee Management', 'Menu', () => ({
  title: 'Fee',
  heldBy: feeOffice,
  shownBy: 'feeMenu',
  entries: [
    ['menuFee_1', '/feetemplate', 'Fee Template'],
    ['menuFee_2', '/feemgmt', 'Manage Fee'],
    ['menuFee_3', feeJob, 'Recalc Fee All'],
    ['menuFee_5', '/inputdata/11', 'Other Fee Details'],
    ['menuFee_6', '/inputdata/5', 'Fee-Template', { heldBy: admin }],
    ['menuFee_7', '/feeRep', 'Fee-Report'],
  ],
}))
