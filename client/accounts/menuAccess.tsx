import { menuPage } from '../kit/MenuPage.tsx'

export default menuPage('Access Management', 'Menu', () => [
  ['menuAccess_1', '/usersmgmt'],
  ['menuAccess_2', '/usrrep'],
  ['menuAccess_3', '/usremprep'],
  ['menuAccess_4', '/usrstdrep'],
])
