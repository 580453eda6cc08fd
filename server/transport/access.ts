import type { Classyear } from '../../contract/classes/classyear.ts'
import { isRoute } from '../../contract/classes/classyear.ts'
import { Classes } from '../../contract/classes/kinds.ts'
import { transportOffice } from '../../contract/transport/roles.ts'
import { type Context, only, Refused } from '../core/rights/access.ts'

export const fleetOffice = only(transportOffice)

/** The route, for the transport office and for those who ride or work on it; as staff, not for the families. */
export function routeOf({ is, store, opensClass }: Context, routeId: string | undefined, as?: 'staff') {
  const route = store.get(Classes, routeId)
  if (!route || !isRoute(route) || !(is(transportOffice) || opensClass(routeId, as))) throw new Refused()
  return route
}

export const titleOf = (route: Classyear) => route.classDescription || route.class1
