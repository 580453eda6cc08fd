import { type MenuGroup, menuPage } from '../kit/MenuPage.tsx'

/** Also for the top bar. */
export const groups = (): MenuGroup[] => [
  {
    title: 'Access',
    entries: [
      ['menuAccess_1', '/usersmgmt', 'Manage UserIds'],
      ['menuAccess_2', '/usrrep', 'User Id-Report'],
      ['menuAccess_3', '/usremprep'],
      ['menuAccess_4', '/usrstdrep'],
    ],
  },
]

export default menuPage('Access Management', 'Menu', groups)
