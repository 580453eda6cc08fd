import { routes } from '../../client/routes.ts'

/** Every address, whom it is for and what it is about. */
export default function Addresses() {
  const rows = routes.map(({ path, who = 'signedIn', about = [] }) => ({ path, who, about: [about].flat() }))
  return <pre>{JSON.stringify(rows, undefined, 1)}</pre>
}
