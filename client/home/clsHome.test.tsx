// @vitest-environment jsdom
import { render } from 'preact'
import { act } from 'preact/test-utils'
import { expect, test, vi } from 'vitest'
import type { Classyear as ClassRecord } from '../../contract/classes/classyear.ts'
import { startRouter } from '../core/navigation/router.ts'
import { setSubject } from '../core/person/state.ts'
import { Classyear, SchoolOpt, Users, UsrRole } from '../core/service/caches.ts'
import { account } from '../core/service/connection.ts'
import { routes } from '../routes.ts'
import ClsHome from './clsHome.tsx'

// The page under test must not depend on entries kept on the device, so bringing them does nothing
// here. Vitest hoists this call above the imports, so it also holds for the modules imported
// further up.
vi.mock('../core/work/onDevice.ts', () => ({ bringEntries: async () => {} }))

// Runs as the file loads, so the router is in place before the first render, and all the tests
// share it.
startRouter(
  routes,
  async () => routes,
  () => undefined,
  () => undefined,
)

/** As one who works in this class, or as the parent of a child in it. */
function signIn(role: string, id?: string) {
  // With an id the person has one place in that class: a parent's goes into classlist with a
  // student, anybody else's into classtlist. Without an id the role stays but the list is empty.
  const places = id ? [{ id, desc: 'X', type: 'Main', studentId: 'GRN-S1' }] : []
  const addInfo = role === 'Parent' ? { classlist: places } : { classtlist: places }
  account.value = 'user'
  Users.deliver([{ _id: 'user', roles: [{ role: role.toLowerCase(), scope: 'GRN' }] } as never], [])
  UsrRole.deliver(
    [{ _id: 'role', userId: 'user', schoolId: 'GRN', [role.toLowerCase()]: true, alist: { addInfo } } as never],
    [],
  )
  // The page finds its record by the class in context, so this id must be the one that the
  // delivered record has.
  setSubject({ class: 'GRN-2026-X' })
}

/**
 * Takes the links in page order, with each address as written in the attribute; the href property
 * would give it made absolute.
 */
const tiles = () => [...document.querySelectorAll('a')].map(link => link.getAttribute('href'))

const bus = ['/clsInfo', '/clsEvent', '/msglistcls/Clear', '/createmsgcls', '/clsTitbits']
const teachers = ['/mgroup', '/clsDashboard', '/clsLeaveApprovals', '/infirmClsList', '/onemain', '/pickupcls']

// Each row holds a title, a role, the fields that differ from the plain record, the links that
// must be there and those that must not.
test.each<[string, string, Partial<ClassRecord>, string[], string[]]>([
  [
    'a bus route to its driver',
    'Driver',
    { typeOfClass: 'BusRoute', busNo: 'V1' },
    [...bus, '/clsGPSshow', ...teachers],
    [],
  ],
  ['a bus route out of service', 'Parent', { typeOfClass: 'BusRoute', busNo: 'V1', status: false }, bus, []],
  [
    'a group to its teacher',
    'Teacher',
    { typeOfClass: 'Sport' },
    ['/clsAbsence', '/clsDiary'],
    ['/classReview', '/classMed'],
  ],
  ['a class to its teacher', 'Teacher', { typeOfClass: 'Main' }, ['/clsAbsence', '/classReview', '/classMed'], []],
  ['a class to a parent', 'Parent', { typeOfClass: 'Main' }, ['/clsGroupSmall'], [...teachers, '/clsAbsence']],
  [
    'a class without homework',
    'Parent',
    { typeOfClass: 'Main', optClsHomework: false },
    ['/clsDemo'],
    ['/clsGroupSmall'],
  ],
])('%s', (_, role, given, shown, hidden) => {
  // The row's fields come last and so override the plain ones: the route out of service turns
  // status to false, and its expected links lack /clsGPSshow.
  const record = { _id: 'GRN-2026-X', schoolID: 'GRN', class1: 'X', status: true, ...given } as ClassRecord
  // act() lets effects and updates finish before the links are read. Each row renders into the
  // same body, which updates the page there instead of adding a second one.
  act(() => {
    Classyear.deliver([record], [])
    signIn(role, record._id)
    render(<ClsHome />, document.body)
  })
  const links = tiles()
  // For a bus route the list must match in full and in order; for other kinds the links named need
  // only be among those shown.
  if (given.typeOfClass === 'BusRoute') expect(links).toEqual(shown)
  else expect(links).toEqual(expect.arrayContaining(shown))
  for (const each of hidden) expect(links).not.toContain(each)
})

test('who looks into a class without a part in it is not led to write there', () => {
  // Builds on the page that the last row above left mounted, with a parent of the class signed in,
  // so these tests depend on their order.
  expect(tiles()).toContain('/createmsgcls')
  act(() => signIn('Teacher'))
  expect(tiles()).not.toContain('/createmsgcls')
})

test('a switch that the school’s record lacks hides its tile', () => {
  // In the bus route rows /clsEvent shows with no such record delivered. Once a record is here, a
  // switch it does not name counts as off.
  act(() => SchoolOpt.deliver([{ _id: 'GRN', schoolId: 'GRN', optClsMsg: true }], []))
  expect(tiles()).toContain('/msglistcls/Clear')
  expect(tiles()).not.toContain('/clsEvent')
})
