import { linkTo } from '../core/navigation/addresses.ts'
import { state } from '../core/person/state.ts'
import { menuPage } from '../kit/MenuPage.tsx'

export default menuPage('Website Management', 'Menu', () => [
  ['menuWebsite_1', '/sklWebUpd1'],
  ['menuWebsite_2', '/sklWebUpd11'],
  ['menuWebsite_3', '/sklWebUpd12'],
  ['menuWebsite_4', '/sklWebUpd2'],
  ['menuWebsite_5', '/sklWebUpdC1'],
  ['menuWebsite_6', '/sklWebUpdC2'],
  ['menuWebsite_7', '/sklWebUpdC3'],
  ['menuWebsite_8', '/sklWebUpdC4'],
  ['menuWebsite_9', '/sklWebUpdC5'],
  ['menuWebsite_10', '/sklWebUpdC6'],
  ['menuWebsite_11', '/sklWebUpd5'],
  ['menuWebsite_12', linkTo('/a/:id', state.school!)],
])
