/*
 * Subscribes to one bus route by id, reads it from the cache and lays out its live map and tabs,
 * with room for extra content above and below. The three route screens share it and differ in the
 * id, title and extras they pass. Until the route is there, or if there is none, the page shows
 * the state of the subscription instead.
 */
import { Bus } from 'lucide-preact'
import type { ComponentChildren } from 'preact'
import type { Classyear as Route } from '../../../contract/classes/classyear.ts'
import { crew } from '../../../contract/transport/roles.ts'
import { trackingImei } from '../../../contract/transport/tracking.ts'
import { allowed } from '../../core/person/session.ts'
import { state } from '../../core/person/state.ts'
import { Classyear } from '../../core/service/caches.ts'
import { question } from '../../core/service/connection.ts'
import { useSubscription } from '../../core/service/subscriptions.ts'
import { Page } from '../../kit/Page.tsx'
import { Missing, WayTo } from '../../kit/states.tsx'
import { useRefresh } from '../clock.ts'
import { usePersonsFor } from '../pickUps/Person.tsx'
import { LiveMap } from './LiveMap.tsx'
import { RouteTabs } from './RouteTabs.tsx'

interface Props {
  id: string | undefined
  /**
   * Called with undefined as long as there is no route, so each title has to cope with that.
   */
  title: (route: Route | undefined) => string
  /** Stand above the map and under the tabs. */
  above?: ComponentChildren
  below?: ComponentChildren
}

/** One route: where its bus is, where it stops and who rides. */
export function RoutePage({ id, title, above, below }: Props) {
  const asked = useSubscription('gpsc', id)
  // A list may have brought the route without its device.
  const route = asked.ready && !asked.error ? Classyear.findOne({ _id: id, typeOfClass: 'BusRoute' }) : undefined
  // The condition sits in the argument because a hook has to run on every render; undefined stands
  // for nobody's passengers.
  usePersonsFor(allowed(crew) && route ? id : undefined)
  useRefresh(20, route && trackingImei(route), imei => question('gpsUpdDeviceStatus', state.school!, imei))
  // Keep this return below the hooks, or their order would change once the route arrives.
  if (!route)
    return (
      <Page title={title(route)} icon={Bus}>
        <Missing of={asked}>
          No bus route is chosen. <WayTo href="/">Choose one on the home page</WayTo>
        </Missing>
      </Page>
    )
  // The key makes another id start with a fresh map and fresh tabs, so no state of the former
  // route carries over.
  return (
    <Page key={id} title={title(route)} icon={Bus}>
      {above}
      <LiveMap of={route} now={new Date()} />
      <RouteTabs of={route} />
      {below}
    </Page>
  )
}
