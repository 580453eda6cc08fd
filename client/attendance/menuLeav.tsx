import { _ } from '../core/texts/index.ts'
import { entry, menuPage } from '../kit/MenuPage.tsx'

export default menuPage('Employee Leave Management', 'Menu', () => [
  entry(
    [
      _('menuLeav_1', 'Manage Leave'),
      _('menuLeav_1t', 'Define different types of Leaves/holidays for Employees and allocate them'),
    ],
    '/manageleave',
  ),
  entry(
    [_('menuLeav_2', 'Approve Leave'), _('menuLeav_2t', 'Approve Holidays of Employees')],
    '/viewleavesapplications',
  ),
  entry(['Leave Report', 'Report for Employee leaves'], '/repleavesapplications'),
  entry(['Entitlement Report', 'Report of Employee entitlement for leaves'], '/entleavesapplications'),
])
