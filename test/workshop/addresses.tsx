import { neededBy } from '../../client/core/navigation/route.ts'
import { routes } from '../../client/routes.ts'

/** Every address, whom it is for and what it is about. */
export default function Addresses() {
  const rows = routes.map(({ who = 'signedIn', ...route }) => ({ path: route.path, who, about: neededBy(route) }))
  return <pre>{JSON.stringify(rows, undefined, 1)}</pre>
}
