import { pair, panel, type Route } from '../core/router.ts'

export const routes: Route[] = [
  pair('/clsAbsence', { left: 'clsHome', screen: 'clsAbsence', who: 'signedIn', set: { msgrange: 20 } }),
  panel('/mattend', { screen: 'menuAttend', who: ['attendancestd'] }),
]
