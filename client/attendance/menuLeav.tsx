import { entry, menuPage } from '../kit/MenuPage.tsx'

export default menuPage('Employee Leave Management', 'Menu', () => [
  entry('menuLeav_1', '/manageleave'),
  entry('menuLeav_2', '/viewleavesapplications'),
  entry(['Leave Report', 'Report for Employee leaves'], '/repleavesapplications'),
  entry(['Entitlement Report', 'Report of Employee entitlement for leaves'], '/entleavesapplications'),
])
