import { type MenuGroup, menuPage } from '../kit/MenuPage.tsx'

/** Also for the top bar. */
export const groups = (): MenuGroup[] => [
  {
    title: 'Rewards/Badges',
    entries: [
      ['menuReward_1', '/badgeopt', 'Options'],
      ['menuReward_2', '/schoolbadge', 'Manage Badges'],
      ['menuReward_3', '/resetpoint', 'Reset Points'],
      ['menuReward_4', '/badgereport', 'Reports'],
    ],
  },
]

export default menuPage('Reward & Badges', 'Menu', groups)
