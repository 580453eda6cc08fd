import { entry, menuPage } from '../kit/MenuPage.tsx'

export default menuPage('Student Leave Management', 'Menu', () => [entry('menuStdLeav_1', '/managestdleave')])
