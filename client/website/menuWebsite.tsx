import { state } from '../core/state.ts'
import { entry, menuPage } from '../kit/MenuPage.tsx'

export default menuPage('Website Management', 'Menu', () => [
  entry('menuWebsite_1', '/sklWebUpd1'),
  entry('menuWebsite_2', '/sklWebUpd11'),
  entry('menuWebsite_3', '/sklWebUpd12'),
  entry('menuWebsite_4', '/sklWebUpd2'),
  entry('menuWebsite_5', '/sklWebUpdC1'),
  entry('menuWebsite_6', '/sklWebUpdC2'),
  entry('menuWebsite_7', '/sklWebUpdC3'),
  entry('menuWebsite_8', '/sklWebUpdC4'),
  entry('menuWebsite_9', '/sklWebUpdC5'),
  entry('menuWebsite_10', '/sklWebUpdC6'),
  entry('menuWebsite_11', '/sklWebUpd5'),
  entry('menuWebsite_12', `/a/${state.sklweb}`),
])
