import type { Classyear } from '../../contract/classes/classyear.ts'
import { isRoute } from '../../contract/classes/classyear.ts'
import { Classes } from '../../contract/classes/kinds.ts'
import { Schools } from '../../contract/setup/kinds.ts'
import { transportOffice } from '../../contract/transport/roles.ts'
import type { Records } from '../core/records/records.ts'
import { type Context, only, Refused } from '../core/rights/access.ts'

export const office = only(transportOffice)

/** The route, for the transport office and for those who ride or work on it; as staff, not for the families. */
export function routeOf({ is, store, opensClass }: Context, routeId: string | undefined, as?: 'staff') {
  const route = store.get(Classes, routeId)
  if (!route || !isRoute(route) || !(is(transportOffice) || opensClass(routeId, as))) throw new Refused()
  return route
}

/** Whether a change of the route is news to anybody: the next year's are still being planned. */
export const isRunning = (store: Records, { status, year = '', schoolID }: Classyear) =>
  status && year <= (store.get(Schools, schoolID)?.currYear ?? '')

export const titleOf = (route: Classyear) => route.classDescription || route.class1
