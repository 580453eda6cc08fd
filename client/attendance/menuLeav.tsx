import { menuPage } from '../kit/MenuPage.tsx'

export default menuPage('Employee Leave Management', 'Menu', () => [
  ['menuLeav_1', '/manageleave'],
  ['menuLeav_2', '/viewleavesapplications'],
  [['Leave Report', 'Report for Employee leaves'], '/repleavesapplications'],
  [['Entitlement Report', 'Report of Employee entitlement for leaves'], '/entleavesapplications'],
])
