import { offices } from '../../contract/access.ts'
import { page, type Route } from '../core/navigation/route.ts'

export const routes: Route[] = [
  page('/madmmenu', { screen: 'dashAdmin', who: offices }),
  page('/setlang', { screen: 'setLang', who: 'anyone' }),
  page('/nonetwork', { screen: 'noConnection', who: 'anyone' }),
  // Roles are chosen at home, by the child or class that one presses.
  { path: '/selectRole', otherwise: 'home', show: () => '/' },
]
