import { _ } from '../core/texts/index.ts'
import { entry, menuPage } from '../kit/MenuPage.tsx'

export default menuPage('Manage Medical Events', 'Menu', () => [
  entry(
    [_('menuInfirm_1', 'Manage Medical Events'), _('menuInfirm_1t', 'Manage records created for Medical Events')],
    '/infirmadmin',
  ),
])
