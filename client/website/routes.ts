import { account } from '../core/connection.ts'
import { inLayout, page, pair, panel, type Route, schoolIn } from '../core/router.ts'
import { visitSchool } from '../core/session.ts'

const admin = ['admin'] as const

/** What a school shows to everyone. */
const publicPage = (path: string, screen: string) =>
  inLayout('basicLayout3', path, {
    screen,
    who: 'anyone',
    enter: at => visitSchool(schoolIn(at)),
    set: at => ({ sklweb: schoolIn(at) }),
    subscribe: () => (account.value ? [['schools']] : []),
  })

const editors = [
  ...['sklWebUpd11', 'sklWebUpd12', 'sklWebUpd2', 'sklWebUpd5', 'sklWebUpdImg1', 'sklWebUpdImg1lst'],
  ...['sklWebUpdC1', 'sklWebUpdC2', 'sklWebUpdC3', 'sklWebUpdC4', 'sklWebUpdC5', 'sklWebUpdC6'],
]

export const routes: Route[] = [
  publicPage('/a/:_id', 'skl2'),
  publicPage('/b/:_id', 'sklmini'),
  publicPage('/d/:_id', 'sklmkt'),
  inLayout('basicLayout21', '/sign-intest', { screen: 'skllogin', who: 'anyone' }),

  inLayout('basicLayout', '/aboutorbilane', { screen: 'aboutOrbilane', who: 'anyone' }),
  page('/aboutUs', { screen: 'aboutOrbilane', who: 'anyone' }),
  panel('/support', { screen: 'supportOrbilane', who: 'anyone' }),
  pair('/helpmain', { left: 'schlHome', screen: 'helpMain' }),

  panel('/schoolnews', { screen: 'schoolnews', otherwise: 'home' }),
  pair('/schoolnewsSmall', { left: 'schlHome', screen: 'schoolnewsSmall' }),
  pair('/schlNewsofday', { left: 'schlHome', screen: 'schlNewsofday', who: admin }),

  panel('/mweb', { screen: 'menuWebsite', who: admin }),
  page('/sklWebUpd1', { screen: 'sklWebUpd1', who: admin, otherwise: 'home' }),
  ...editors.map(screen => page(`/${screen}`, { screen, who: admin })),
]
