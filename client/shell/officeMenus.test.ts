// @vitest-environment jsdom
import { expect, test, vi } from 'vitest'
import type { Role } from '../../contract/access.ts'
import { matchRoute } from '../core/navigation/route.ts'
import { allowed, namedSchool } from '../core/person/session.ts'
import { setSubject } from '../core/person/state.ts'
import { SchoolOpt, Users } from '../core/service/caches.ts'
import { account } from '../core/service/connection.ts'
import { routes } from '../routes.ts'
import { officeMenus } from './officeMenus.ts'

// Vitest lifts this above the imports, so the modules loaded there already get a bringEntries that
// does nothing.
vi.mock('../core/work/onDevice.ts', () => ({ bringEntries: async () => {} }))

/**
 * Sets the shared state that the menus are built from: the account, a user with one role at GRN,
 * the school, and no class. Every test calls it first, which also clears the class that an earlier
 * one has set.
 */
function signIn(role: Role) {
  account.value = 'user'
  Users.deliver([{ _id: 'user', roles: [{ role, scope: 'GRN' }] } as never], [])
  namedSchool.value = 'GRN'
  setSubject({ class: undefined })
}

test.each<[Role, string]>([
  ['librarian', 'Options: Library'],
  ['counsellor', 'Options: Happy/Covid'],
  ['finance', 'Options: Fee'],
  ['teacher', ''],
])('a %s finds %s', (role, found) => {
  signIn(role)
  // Gives one text per menu, with the titles of its groups joined by commas; no menus give an
  // empty text.
  const menus = officeMenus().map(({ name, groups }) => `${name}: ${groups.map(group => group.title)}`)
  expect(menus.join()).toBe(found)
})

test('what the school has switched off is gone, and the class in context has a menu', () => {
  signIn('admin')
  // A function, because the menus have to be built again after each delivery.
  const entries = () =>
    officeMenus().flatMap(({ groups }) => groups.flatMap(group => group.entries.map(([text]) => text)))
  expect(entries()).toContain('Manage Bus')
  // With no options record Manage Bus is offered; a record that doesn't mention it takes it away.
  SchoolOpt.deliver([{ _id: 'GRN', schoolId: 'GRN' } as never], [])
  expect(entries()).not.toContain('Manage Bus')
  // Takes the record out again, so that what follows sees a school without one.
  SchoolOpt.deliver([], ['GRN'])
  expect(officeMenus().map(({ name }) => name)).toEqual(['Reports', 'Options', 'Institute'])
  setSubject({ class: 'GRN-2026-5-A' })
  expect(officeMenus().map(({ name }) => name)).toEqual(['Reports', 'Group Menu', 'Options', 'Institute'])
})

test.each<[Role, boolean]>([
  ['admin', true],
  ['finance', false],
])('whether a %s is led to the loading of fee templates: %s', (role, isLed) => {
  signIn(role)
  const entries = officeMenus().flatMap(({ groups }) => groups.flatMap(group => group.entries))
  expect(entries.some(([, to]) => to === '/inputdata/5')).toBe(isLed)
})

test('the transport office has no menu for a route that it has opened but doesn’t serve', () => {
  signIn('gpsadmin')
  setSubject({ class: 'GRN-2026-Route1' })
  expect(officeMenus()).toEqual([])
})

test.each<Role>(['admin', 'librarian', 'counsellor', 'admissions', 'finance'])('a %s may open all of it', role => {
  signIn(role)
  // With a class in context the entries of the Group Menu are checked as well.
  setSubject({ class: 'GRN-2026-5-A' })
  const addresses = officeMenus().flatMap(({ groups }) => groups.flatMap(group => group.entries.map(([, to]) => to)))
  // Entries that lead to something other than an address are passed over. An address without a
  // route, or whose route names nobody, is tested as signedIn.
  const shut = addresses.filter(
    to => typeof to === 'string' && !allowed(matchRoute(routes, to).route?.who ?? 'signedIn'),
  )
  expect(shut).toEqual([])
})
