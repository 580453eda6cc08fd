import { routes } from '../../client/routes.ts'

/** Every address, whom it is for and what it is about. */
export default function Addresses() {
  const rows = routes.map(({ path, who = 'signedIn', needs, chosenIn }) => ({ path, who, needs, key: chosenIn?.[0] }))
  return <pre>{JSON.stringify(rows, undefined, 1)}</pre>
}
