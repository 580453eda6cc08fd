// @vitest-environment jsdom
import { render } from 'preact'
import { act } from 'preact/test-utils'
import { expect, test, vi } from 'vitest'
import type { Role } from '../../contract/access.ts'
import { linkTo } from '../core/navigation/addresses.ts'
import { go, startRouter } from '../core/navigation/router.ts'
import { setSubject } from '../core/person/state.ts'
import { Classyear, School, SchoolOpt, Users, UsrRole } from '../core/service/caches.ts'
import { account } from '../core/service/connection.ts'
import { Tiles } from '../kit/Tiles.tsx'
import StaffHome from '../people/employees/staffHome.tsx'
import StdHome from '../people/students/stdHome.tsx'
import { routes } from '../routes.ts'
import ClsHome from './clsHome.tsx'
import { officeOptions, quickOptions } from './homeTiles.ts'
import { TopHeaderClass } from './TopHeaderClass.tsx'
import { TopHeaderEmp } from './TopHeaderEmp.tsx'
import { TopHeaderLevel2 } from './TopHeaderLevel2.tsx'
import { TopHeaderSchl } from './TopHeaderSchl.tsx'

// Vitest lifts this above the imports, so the homes load with a `bringEntries` that resolves at
// once and brings nothing.
vi.mock('../core/work/onDevice.ts', () => ({ bringEntries: async () => {} }))

/**
 * One class serves both kinds of person: a teacher has it in `classtlist`, a parent in `classlist`
 * with the child's id added.
 */
const main = { id: 'GRN-2026-5-A', type: 'Main', classNo: '5-A', desc: '5 A' }
const child = 'GRN-S1'

/** Somebody with one role and one class, in a school that has everything switched on. */
function signIn(role: Role, employee: boolean) {
  // Staff hold two roles, their own and 'employee', while a parent holds one. The same pair goes
  // into the `Users` record as a list and into the `UsrRole` record as flags, and the two have to
  // agree.
  const held = employee ? [role, 'employee'] : [role]
  const addInfo = employee
    ? { empId: 'E1', classtlist: [main] }
    : { stdlist: [{ id: child, studentName: 'Diya' }], stdlistKey: [child], classlist: [{ ...main, studentId: child }] }
  account.value = 'user'
  Users.deliver([{ _id: 'user', roles: held.map(role => ({ role, scope: 'GRN' })) } as never], [])
  // `quickOptions` reads these flags directly, such as `role.teacher` and `role.employee`, and
  // takes the classes and students from `alist.addInfo`.
  UsrRole.deliver(
    [{ _id: 'role', userId: 'user', schoolId: 'GRN', [role]: true, employee, alist: { addInfo } } as never],
    [],
  )
  School.deliver([{ _id: 'GRN', optSklAllowTeacherCreateId: true } as never], [])
  Classyear.deliver([{ _id: main.id, typeOfClass: 'Main', status: true, busNo: 'V1' } as never], [])
  setSubject({ class: main.id })
}

/**
 * The homes of class and student are drawn for everybody, so that a link closed to a role is
 * looked for there too; the staff home is drawn for employees alone.
 */
const Homes = ({ employee }: { employee: boolean }) => (
  <>
    <Tiles of={[...quickOptions(), ...officeOptions()]} />
    <TopHeaderLevel2 />
    <TopHeaderEmp />
    <TopHeaderSchl />
    <ClsHome />
    <StdHome />
    {employee && <StaffHome />}
  </>
)

/**
 * Takes the attribute as written, not the resolved URL, so it compares directly with `linkTo`.
 * Tiles that open a panel and the `tel:` tile have no address starting with a slash and are left
 * out.
 */
const links = () => [...document.querySelectorAll('a[href^="/"]')].map(link => link.getAttribute('href')!)

startRouter(
  routes,
  async () => routes,
  () => undefined,
  () => undefined,
)

test.each<[Role, found: string[], closed: string[]]>([
  ['parent', [linkTo('/stdInfoMain', { student: child }), '/stdAttendence'], ['/mgroup', '/useridcls', '/clsAbsence']],
  ['teacher', ['/mgroup', '/useridcls', '/clsAbsence', '/staffLeaveRequetMain'], ['/clsList', '/emplAttendance']],
  ['finance', ['/madmmenu', '/staffLeaveRequetMain'], ['/useridcls', '/clsList']],
])('the homes lead the role %s to what is theirs', (role, found, closed) => {
  // Of the three roles in the table, 'teacher' and 'finance' sign in as employees.
  const employee = role !== 'parent'
  // `act` lets pending drawing and effects finish before the links are read.
  act(() => {
    signIn(role, employee)
    render(<Homes employee={employee} />, document.body)
  })
  // Further links may be there besides those found; a single closed one fails the test.
  expect(links()).toEqual(expect.arrayContaining(found))
  for (const address of closed) expect(links()).not.toContain(address)
})

test('a tile shows to those alone for whom its page is, and while nobody has switched that off', () => {
  // These tiles carry no condition of their own, so whatever is missing below was held back
  // because of its address.
  const to = (href: string) => ({ icon: '', lines: ['', ''] as [string, string], href })
  act(() => {
    signIn('teacher', true)
    render(<Tiles of={[to('/clsEvent'), to('/clsInfo'), to('/feemgmt'), to('/a/GRN')]} />, document.body)
  })
  expect(links()).toEqual(['/clsEvent', '/clsInfo', '/a/GRN'])
  // A record of options without one switch set hides '/clsEvent', whereas with no record at all it
  // showed.
  act(() => SchoolOpt.deliver([{ _id: 'GRN', schoolId: 'GRN' }], []))
  expect(links()).toEqual(['/clsInfo', '/a/GRN'])
  // Takes the record away again, since the caches outlive the test.
  act(() => SchoolOpt.deliver([], ['GRN']))
})

test('of a teacher’s classes, the one whose page is open has its tile marked', () => {
  // The address names the second of the two classes below, so a mark that merely went to the first
  // tile would fail.
  const href = linkTo('/msglistclsMain/:x', 'Clear', { class: main.id })
  act(() => {
    signIn('teacher', true)
    go(href)
    render(
      <>
        <Tiles of={quickOptions()} />
        <TopHeaderClass classes={[{ ...main, id: 'GRN-2026-4-A' }, main]} />
      </>,
      document.body,
    )
  })
  const marked = [...document.querySelectorAll('.tile[aria-current]')]
  expect(marked.map(tile => tile.getAttribute('href'))).toEqual([href])
  // The router keeps its address between tests, and the next one expects to be at home.
  act(() => go('/'))
})

test('on a phone no tile of the home is marked as open, the telephone neither', () => {
  act(() => render(<Tiles of={[{ icon: '', lines: ['Call', 'School'], href: 'tel:5550010001' }]} />, document.body))
  expect(document.querySelectorAll('.tile[aria-current]')).toHaveLength(0)
})
