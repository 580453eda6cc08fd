import { _ } from '../core/texts/index.ts'
import { entry, menuPage } from '../kit/MenuPage.tsx'

export default menuPage('Reward & Badges', 'Menu', () => [
  entry([_('menuReward_1', 'Options'), _('menuReward_1t', 'Define options for Badges and Rewards')], '/badgeopt'),
  entry([_('menuReward_2', 'Manage Badges'), _('menuReward_2t', 'Define Badges and Rewards')], '/schoolbadge'),
  entry(
    [_('menuReward_3', 'Reset Points'), _('menuReward_3t', 'Reset points of students and employees')],
    '/resetpoint',
  ),
  entry(
    [_('menuReward_4', 'Reports'), _('menuReward_4t', 'Reports on points of students and employees')],
    '/badgereport',
  ),
])
