/*
 * Defines the access menu through menuPage: four entries of id and path, the first two with a
 * label.
 */
import { menuPage } from '../kit/MenuPage.tsx'

export default menuPage('Access Management', 'Menu', () => ({
  title: 'Access',
  entries: [
    ['menuAccess_1', '/usersmgmt', 'Manage UserIds'],
    ['menuAccess_2', '/usrrep', 'User Id-Report'],
    ['menuAccess_3', '/usremprep'],
    ['menuAccess_4', '/usrstdrep'],
  ],
}))
