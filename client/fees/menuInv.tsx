import { _ } from '../core/texts/index.ts'
import { entry, menuPage } from '../kit/MenuPage.tsx'
import { stockJob } from './jobs.ts'

export default menuPage('Inventory Tracking', 'Menu', () => [
  entry([_('menuInv_1', 'Inventory Code'), _('menuInv_1t', 'Create codes for assets to track Inventory')], '/invcode'),
  entry(
    [_('menuInv_2', 'Pack Definition'), _('menuInv_2t', 'Create packs of assets for distribution')],
    '/inputdata/54',
  ),
  entry(
    [_('menuInv_3', 'Incoming Inventory'), _('menuInv_3t', 'Register incoming assets for Inventory')],
    '/inputdata/52',
  ),
  entry(
    [_('menuInv_4', 'Outgoing Inventory'), _('menuInv_4t', 'Register Outgoing assets for Inventory')],
    '/inputdata/53',
  ),
  entry(
    [_('menuInv_5', 'Stock Status'), _('menuInv_5t', 'Show status of stock at any time in Inventory')],
    '/invMasterReport',
  ),
  entry([_('menuInv_6', 'Reconcile Stock'), _('menuInv_6t', 'Reconcile Stock by running job')], stockJob),
  entry([_('menuInv_7', 'Out Entry'), _('menuInv_7t', 'Check the outstanding Inventory')], '/invOut'),
])
