/*
 * A menu page with a single entry, which leads to /infirmadmin.
 */
import { menuPage } from '../kit/MenuPage.tsx'

export default menuPage('Manage Medical Events', 'Menu', () => ({ entries: [['menuInfirm_1', '/infirmadmin']] }))
