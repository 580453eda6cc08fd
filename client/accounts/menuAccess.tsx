import { _ } from '../core/texts/index.ts'
import { entry, menuPage } from '../kit/MenuPage.tsx'

export default menuPage('Access Management', 'Menu', () => [
  entry(
    [
      _('menuAccess_1', 'Manage UserIds'),
      _('menuAccess_1t', 'Create userids, manage userids, reset passwords, manage access'),
    ],
    '/usersmgmt',
  ),
  entry(
    [
      _('menuAccess_2', 'User Id-Reports'),
      _('menuAccess_2t', 'Check UserIds created across groups, Check how users are accessing the application'),
    ],
    '/usrrep',
  ),
  entry(
    [
      _('menuAccess_3', 'Staff User Id Report'),
      _('menuAccess_3t', 'Check UserIds of Staff, Check how staff are accessing the application'),
    ],
    '/usremprep',
  ),
  entry(
    [_('menuAccess_4', 'Student/Parent Access Report'), _('menuAccess_4t', 'Check Usernames of Students and Parents')],
    '/usrstdrep',
  ),
])
