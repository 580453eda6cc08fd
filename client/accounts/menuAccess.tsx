import { entry, menuPage } from '../kit/MenuPage.tsx'

export default menuPage('Access Management', 'Menu', () => [
  entry('menuAccess_1', '/usersmgmt'),
  entry('menuAccess_2', '/usrrep'),
  entry('menuAccess_3', '/usremprep'),
  entry('menuAccess_4', '/usrstdrep'),
])
