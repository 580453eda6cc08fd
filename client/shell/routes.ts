import { page, panel, type Route } from '../core/router.ts'

export const routes: Route[] = [
  panel('/setlang', { screen: 'setLang' }),
  page('/nonetwork', { screen: 'noConnection' }),
]
