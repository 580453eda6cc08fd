import { _ } from '../core/texts/index.ts'
import { entry, menuPage } from '../kit/MenuPage.tsx'

export default menuPage('Student Leave Management', 'Menu', () => [
  entry(
    [_('menuStdLeav_1', 'Approve Student Leave'), _('menuStdLeav_1t', 'Approve Student Leaves for Classes')],
    '/managestdleave',
  ),
])
