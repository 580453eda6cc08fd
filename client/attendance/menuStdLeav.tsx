/*
 * Leads to student leave, the single entry of this menu.
 */
import { menuPage } from '../kit/MenuPage.tsx'

export default menuPage('Student Leave Management', 'Menu', () => ({ entries: [['menuStdLeav_1', '/managestdleave']] }))
