// @vitest-environment jsdom
import { type ComponentType, render } from 'preact'
import { expect, test } from 'vitest'
import { holds, may, type Role } from '../../contract/access.ts'
import { type Address, matchRoute, type View } from '../core/navigation/route.ts'
import { routes } from '../routes.ts'
import { areas } from './dashAdmin.tsx'

// The expected addresses stand in the order of the areas, so moving an entry can fail a row too.
// Several roles add up, and an empty text means no area.
test.each<[Role[], string]>([
  [['super-admin'], '/msadm'],
  [['finance'], '/mfee'],
  [['attendancestd'], '/mStdleav /mattend'],
  [['schoolmgmt'], '/mrep /mmaps /mtag /imggalupdt /menuinfirm /ptmschool /gateRec'],
  [
    ['admin'],
    '/minst /maccess /mweb /mrep /mhappy /mjob /mrew /mtag /imggalupdt /menuinfirm /ptmschool /gateRec /mlibrary',
  ],
  [['inventory', 'tailor', 'librarian'], '/minv /muniform /mlibrary'],
  [['teacher', 'employee', 'parent'], ''],
])('shows the holders of %j what is theirs', (roles, addresses) => {
  const shown = areas.filter(([heldBy]) => holds(roles, heldBy)).map(([, , to]) => to)
  expect(shown.join(' ')).toBe(addresses)
})

/**
 * Nothing is loaded yet: each file path leads to a function that imports its menu.
 */
const menus = import.meta.glob<ComponentType>(['../*/**/menu*.tsx', '!../*/menuAdmin.tsx', '!../**/*.test.tsx'], {
  import: 'default',
})

/** Where the page at this address leads, if it is a menu. */
async function linksAt(address: string): Promise<string[]> {
  const { main } = (matchRoute(routes, address).route!.show({} as Address) as View).regions
  // The screen's name doubles as the file's name. Where no menu file matches, there are no links
  // to follow.
  const Menu = await Object.entries(menus).find(([file]) => file.endsWith(`/${main}.tsx`))?.[1]()
  if (!Menu) return []
  // Rendering into the same body replaces the menu before, so only this one's links are collected.
  render(<Menu />, document.body)
  return [...document.querySelectorAll('a')].map(link => link.getAttribute('href')!)
}

test.each([...areas, [['teacher', 'admin'], 'the class menu', '/mgroup']] as const)(
  'lets the holders of %j open all that stands behind %j',
  async (heldBy, _, to) => {
    const refused = [to, ...(await linksAt(to))].filter(address => {
      const { route } = matchRoute(routes, address)
      // Each role is tried alone, so one holder who is kept out is enough. An address without a
      // route counts as refused.
      return !route || heldBy.some(role => !may([role], route.who ?? 'signedIn'))
    })
    expect(refused).toEqual([])
  },
)
