import { offices, superAdmin } from '../../contract/access.ts'
import { page, panel, type Route } from '../core/router.ts'

export const routes: Route[] = [
  panel('/madmmenu', { screen: 'dashAdmin', who: offices }),
  panel('/setlang', { screen: 'setLang', who: 'anyone' }),
  page('/nonetwork', { screen: 'noConnection', who: 'anyone' }),
  page('/selectRole', { screen: 'roleSelect', otherwise: 'home', subscribe: () => [['classes1'], ['schools']] }),
  page('/video', { screen: 'videoChat', who: superAdmin, otherwise: 'home' }),
]
