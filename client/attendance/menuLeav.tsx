/*
 * Lists the ways into employee leave under `leaveMenu`; the two reports give a pair of plain texts
 * instead of a text key.
 */
import { menuPage } from '../kit/MenuPage.tsx'

export default menuPage('Employee Leave Management', 'Menu', () => ({
  title: 'Leave',
  shownBy: 'leaveMenu',
  entries: [
    ['menuLeav_1', '/manageleave', 'Manage leaves'],
    ['menuLeav_2', '/viewleavesapplications', 'Approve Leaves'],
    [['Leave Report', 'Report for Employee leaves'], '/repleavesapplications', true],
    [['Entitlement Report', 'Report of Employee entitlement for leaves'], '/entleavesapplications', true],
  ],
}))
