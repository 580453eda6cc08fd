import { entry, menuPage } from '../kit/MenuPage.tsx'

export default menuPage('Reward & Badges', 'Menu', () => [
  entry('menuReward_1', '/badgeopt'),
  entry('menuReward_2', '/schoolbadge'),
  entry('menuReward_3', '/resetpoint'),
  entry('menuReward_4', '/badgereport'),
])
