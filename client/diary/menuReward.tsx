/*
 * Builds the menu page for rewards and badges, where each entry is a text key, a route and the
 * English label.
 */
import { menuPage } from '../kit/MenuPage.tsx'

export default menuPage('Reward & Badges', 'Menu', () => ({
  title: 'Rewards/Badges',
  entries: [
    ['menuReward_1', '/badgeopt', 'Options'],
    ['menuReward_2', '/schoolbadge', 'Manage Badges'],
    ['menuReward_3', '/resetpoint', 'Reset Points'],
    ['menuReward_4', '/badgereport', 'Reports'],
  ],
}))
