/*
 * Gathers the addresses of the website area: the schools' public pages, the product and help
 * pages, the newsletters and the editors for administrators. Each route names its screen and,
 * where needed, who may enter or which feature it belongs to.
 */
import { admin } from '../../contract/access.ts'
import { inLayout, page, pair, type Route } from '../core/navigation/route.ts'
import { publicPages } from './publicPages.ts'

/**
 * Each name serves as both screen and address, so 'sklWebUpd2' is reached at /sklWebUpd2.
 * sklWebUpd1 is left out because its route also has an otherwise.
 */
const editors: string[] = [
  'sklWebUpd11',
  'sklWebUpd12',
  'sklWebUpd2',
  'sklWebUpd5',
  'sklWebUpdImg1',
  'sklWebUpdImg1lst',
  'sklWebUpdC1',
  'sklWebUpdC2',
  'sklWebUpdC3',
  'sklWebUpdC4',
  'sklWebUpdC5',
  'sklWebUpdC6',
]

export const routes: Route[] = [
  ...publicPages,
  inLayout('basicLayout21', '/sign-intest', { screen: 'skllogin', who: 'anyone' }),

  inLayout('basicLayout', '/aboutorbilane', { screen: 'aboutOrbilane', who: 'anyone' }),
  page('/aboutUs', { screen: 'aboutOrbilane', who: 'anyone' }),
  page('/support', { screen: 'supportOrbilane', who: 'anyone' }),
  pair('/helpmain', { left: 'schlHome', screen: 'helpMain' }),

  page('/schoolnews', { screen: 'schoolnews', feature: 'newsletter', otherwise: 'home' }),
  pair('/schoolnewsSmall', { left: 'schlHome', screen: 'schoolnewsSmall', feature: 'newsletter' }),
  pair('/schlNewsofday', { left: 'schlHome', screen: 'schlNewsofday', who: admin }),

  page('/mweb', { screen: 'menuWebsite', who: admin }),
  page('/sklWebUpd1', { screen: 'sklWebUpd1', who: admin, otherwise: 'home' }),
  ...editors.map(screen => page(`/${screen}`, { screen, who: admin })),
]
