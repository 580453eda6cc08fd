import { menuPage } from '../kit/MenuPage.tsx'

export default menuPage('Reward & Badges', 'Menu', () => [
  ['menuReward_1', '/badgeopt'],
  ['menuReward_2', '/schoolbadge'],
  ['menuReward_3', '/resetpoint'],
  ['menuReward_4', '/badgereport'],
])
