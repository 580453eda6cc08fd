import { entry, menuPage } from '../kit/MenuPage.tsx'

export default menuPage('Manage Medical Events', 'Menu', () => [entry('menuInfirm_1', '/infirmadmin')])
