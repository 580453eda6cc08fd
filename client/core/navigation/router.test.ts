// @vitest-environment jsdom
import { beforeEach, expect, test, vi } from 'vitest'
import type { Role } from '../../../contract/access.ts'
import { allowed } from '../person/session.ts'
import { state } from '../person/state.ts'
import { Users, UsrRole } from '../service/caches.ts'
import { account } from '../service/connection.ts'
import { toasts } from '../work/notices.ts'
import { matchRoute, page, pair, SmallScreen } from './route.ts'
import { choose, address as current, go, startRouter, view, whole } from './router.ts'
import { lackingAt } from './subject.ts'
import { closedByBack } from './wayBack.ts'

// Vitest hoists both mocks above the imports, so the modules imported above already get these
// replacements: a `clear` that does nothing and a `bringEntries` that resolves at once.
vi.mock('../service/deviceStore.ts', () => ({ groundLData: { clear() {} } }))
vi.mock('../work/onDevice.ts', () => ({ bringEntries: async () => {} }))

/**
 * The rows differ in `who`, in `otherwise` and in what they can't be without. `/stdFeeInfo/` keeps
 * its slash on purpose of the matching cases: `matchRoute` tidies the route's own path as well as
 * the one asked for.
 */
const routes = [
  page('/', { screen: 'schlHome', who: 'anyone' }),
  page('/sign-in2', { screen: 'inlogin', who: 'anyone' }),
  page('/aboutUs', { screen: 'aboutOrbilane', who: 'anyone' }),
  page('/myOwn', { screen: 'userProfile' }),
  page('/quiet', { screen: 'dash1', otherwise: 'home' }),
  page('/office', { screen: 'menuFee', who: ['finance'], otherwise: 'refused' }),
  page('/desk', { screen: 'menuInv', who: ['finance'], otherwise: 'home' }),
  page('/console', { screen: 'menuAdmin', who: [], otherwise: 'home' }),
  pair('/clsInfo', { left: 'clsHome', screen: 'clsInfo' }),
  pair('/clsHome/:class', { left: 'clsHome', screen: 'clsEvent' }),
  page('/student', { about: 'student', screen: 'stdInfo' }),
  page('/code', { screen: 'invCodeDetail', chosenIn: '/myOwn' }),
  page('/event', {
    screen: 'eventDetail',
    // Worked out anew for whoever is there: the accountant is led to `/office`, while the teacher
    // is led to `/clsInfo`, which lacks a class in turn and leads on to `/` with a second notice.
    chosenIn: () => (allowed(['finance']) ? '/office' : '/clsInfo'),
  }),
  page('/stdFeeInfo/', { screen: 'stdFee' }),
  page('/one/:id/:nt', { screen: 'stdInfo' }),
]
// Started once for all tests here, so the address, the history and the signals carry over from one
// to the next, except for what `beforeEach` sets back.
startRouter(
  routes,
  async () => routes,
  () => undefined,
  () => undefined,
)

/**
 * Both records are delivered before `account` names the user, so whatever reacts to the new
 * account finds the roles already there.
 */
function signInAs(...roles: Role[]) {
  Users.deliver([{ _id: 'someone', createdAt: new Date(), roles: roles.map(role => ({ role })) }], [])
  UsrRole.deliver([{ _id: 'role', userId: 'someone', schoolId: 'GRN', oDate: new Date() }], [])
  account.value = 'someone'
}

/**
 * A timer fires only after the pending promise callbacks, and those that they queue in turn, have
 * run.
 */
const settled = () => new Promise(resolve => setTimeout(resolve))

// The notices are emptied last, since signing out and going home may raise some, and the tests
// compare the whole list.
beforeEach(async () => {
  account.value = null
  go('/')
  await settled()
  toasts.value = []
})

// Fixed steps ignore letter case, while a parameter keeps its own. "100%" is no valid escape, so
// `decode` hands it back as it stands. "/one//b" has the right number of steps, but an empty one
// fills no parameter.
test.each([
  ['/aboutUs', '/aboutUs', {}],
  ['/ABOUTus/', '/aboutUs', {}],
  ['/stdfeeinfo', '/stdFeeInfo/', {}],
  ['/clsHome/GRN-2026-5-A/', '/clsHome/:class', { class: 'GRN-2026-5-A' }],
  ['/clshome/GRN-2026-Choir%20%26%20Band', '/clsHome/:class', { class: 'GRN-2026-Choir & Band' }],
  ['/clsHome/100%', '/clsHome/:class', { class: '100%' }],
  ['/one/A/b', '/one/:id/:nt', { id: 'A', nt: 'b' }],
  ['/one//b', undefined, {}],
  ['/clsHome', undefined, {}],
  ['/aboutUs/more', undefined, {}],
])('%s opens %s', (address, path, params) => {
  const found = matchRoute(routes, address)
  expect(found.route?.path).toBe(path)
  if (path) expect(found.params).toEqual(params)
})

const refusal = 'You are not authorised'

// What is told must match in full and in order. A teacher hears the refusal at `/desk` although
// its row says "home", but not at `/console`, whose `who` is empty; a visitor hears it only where
// the row says "refused".
test.each<[who: string, roles: Role[] | undefined, address: string, ends: string, ...told: string[]]>([
  ['a visitor', undefined, '/aboutUs', '/aboutUs'],
  ['a visitor', undefined, '/myOwn', '/sign-in2'],
  ['a visitor', undefined, '/quiet', '/'],
  ['a visitor', undefined, '/office', '/', refusal],
  ['a visitor', undefined, '/console', '/'],
  ['a teacher', ['teacher'], '/myOwn', '/myOwn'],
  ['a teacher', ['teacher'], '/office', '/', refusal],
  ['a teacher', ['teacher'], '/desk', '/', refusal],
  ['a teacher', ['teacher'], '/console', '/'],
  ['an accountant', ['finance'], '/office', '/office'],
  ['the operator', ['super-admin'], '/office', '/office'],
  ['the operator', ['super-admin'], '/console', '/console'],
  ['a teacher without a class', ['teacher'], '/clsInfo', '/', 'Please choose the class first.'],
  ['a visitor', undefined, '/code', '/sign-in2'],
  ['a teacher without a record', ['teacher'], '/code', '/myOwn', 'Please choose the entry first.'],
  ['an accountant without a record', ['finance'], '/event', '/office', 'Please choose the entry first.'],
  [
    'a teacher without a record or a class',
    ['teacher'],
    '/event',
    '/',
    'Please choose the entry first.',
    'Please choose the class first.',
  ],
  ['a teacher', ['teacher'], '/clsHome/GRN-2026-5-A', '/clsHome/GRN-2026-5-A'],
])('%s with the roles %s who opens %s ends at %s', async (_, roles, address, ends, ...told) => {
  if (roles) signInAs(...roles)
  go(address)
  await settled()
  expect(location.pathname).toBe(ends)
  expect(toasts.value.map(toast => toast.text)).toEqual(told)
})

test('a class is what the pages that its own lead to are about too: beside its home where there is room', async () => {
  signInAs('teacher')
  go('/clsHome/GRN-2026-5-A')
  await settled()
  expect(state.class).toBe('GRN-2026-5-A')
  // The link names no class. It is taken over from the page before and written into the query, so
  // the new address tells by itself what it is about.
  go('/clsInfo')
  await settled()
  expect([state.class, location.search]).toEqual(['GRN-2026-5-A', '?class=GRN-2026-5-A'])
  // jsdom has no `matchMedia`, so `fits` starts with false and there are two panels.
  expect(view.value?.regions).toEqual({ left: 'clsHome', right: 'clsInfo' })
  // `split` reads this signal whenever `show` runs, so the view changes without another visit. It
  // stays true for the tests that follow, until the parents' cases set it back.
  SmallScreen.value = true
  expect(view.value?.regions).toEqual({ main: 'clsInfo' })
})

// A page takes over only the parts that it is about, and what may stand beside them. `/clsInfo`
// gets the class and its student; once the link names class 6-A itself, S1 no longer comes along.
test.each([
  ['/clsInfo', '/clsInfo?class=5-A&student=S1'],
  ['/clsInfo?class=6-A', '/clsInfo?class=6-A'],
  ['/clsHome/6-A', '/clsHome/6-A'],
  ['/student', '/student?student=S1'],
  ['/student?student=S2&as=staff', '/student?student=S2'],
  // A record is of one page alone.
  ['/code', '/code'],
  ['/code?record=2', '/code?record=2'],
  ['/aboutUs', '/aboutUs'],
])('on a page about a child in a class and a record, a link to %s leads to %s', (link, address) => {
  expect(whole(link, { class: '5-A', student: 'S1' })).toBe(address)
})

// The student stands beside a class, not in its place: with no class to give, S1 is left out too.
test('a page about a student alone gives none to the pages of a class', () => {
  expect(whole('/clsInfo', { student: 'S1' })).toBe('/clsInfo')
})

test('going back leads to the record that the page was about', async () => {
  signInAs('teacher')
  go('/code?record=first')
  await settled()
  go('/code?record=second')
  await settled()
  expect(state.record).toBe('second')
  history.back()
  // Going back is asynchronous, so the record is polled for until it changes.
  await expect.poll(() => state.record).toBe('first')
})

test('a page that takes the place of the first one has nothing behind it either', async () => {
  // Clears the state that earlier tests left on this entry, so that it counts as the first of its
  // tab. Replacing it must not set `inside`; replacing an entry that `go` has added must keep it.
  history.replaceState({}, '', '/')
  go('/aboutUs', { replace: true })
  expect(history.state.inside).toBeFalsy()
  go('/sign-in2')
  go('/aboutUs', { replace: true })
  expect(history.state.inside).toBe(true)
})

test('Back closes what lies over the first page of a tab, which has nothing to go back to', async () => {
  signInAs('teacher')
  history.replaceState({ visit: 1 }, '', '/')
  // `release` is assigned one line further down, which is in time because `close` runs only on
  // Back.
  const close = vi.fn(() => release())
  const release = closedByBack(close)
  // Counted after `closedByBack`, so an entry that it may have added is included.
  const entries = history.length
  history.back()
  await expect.poll(() => close.mock.calls.length).toBe(1)
  expect([location.pathname, history.length]).toEqual(['/', entries])
})

// A visitor who opens `/office` is told of the refusal, as the table above has it. Here the same
// rule turns against somebody already on the page, and must do so silently.
test('whoever signs out of a guarded page is not scolded for it', async () => {
  signInAs('finance')
  go('/office')
  await settled()
  account.value = null
  await settled()
  expect(toasts.value).toEqual([])
})

// A list holds the children to choose among, a text the one taken without asking. Only S1 and S2
// are in 5-A, so S3 isn't offered there; `/student` names no class, so all three are. On Route1
// the first child will do.
test.each([
  ['twins in one class', '/clsInfo?class=5-A', ['S1', 'S2'], ['whichChild']],
  ['two children', '/student', ['S1', 'S2', 'S3'], ['whichChild']],
  ['the only child in a class', '/clsInfo?class=2-A', 'S3', ['clsHome', 'clsInfo']],
  ['two on one bus, which is the same for both', '/clsInfo?class=Route1', 'S1', ['clsHome', 'clsInfo']],
])('a parent of %s who opens %s is asked for which child where that matters', async (_, address, child, screens) => {
  signInAs('parent')
  const of = (id: string, studentId: string, type = 'Main') => ({
    id,
    studentId,
    type,
    desc: '',
    classNo: '',
    studentName: '',
  })
  const classlist = [
    of('5-A', 'S1'),
    of('5-A', 'S2'),
    of('2-A', 'S3'),
    ...['S1', 'S2'].map(id => of('Route1', id, 'BusRoute')),
  ]
  const alist = { addInfo: { classlist, stdlistKey: ['S1', 'S2', 'S3'] } }
  // It has the `_id` that `signInAs` delivered: the same role, now a parent's with children.
  UsrRole.deliver([{ _id: 'role', userId: 'someone', schoolId: 'GRN', oDate: new Date(), parent: true, alist }], [])
  // An earlier test left one panel, and the expected screens include the left one.
  SmallScreen.value = false
  go(address)
  await settled()
  expect(toasts.value).toEqual([])
  expect(Object.values(view.value!.regions)).toEqual(screens)
  if (typeof child === 'string') return expect(state.student).toBe(child)
  expect(lackingAt(current.value)?.among).toEqual(child)
  // S2 is among the children of both cases that get this far.
  choose({ student: 'S2' })
  await settled()
  expect(state.student).toBe('S2')
  expect(Object.values(view.value!.regions)).not.toContain('whichChild')
})
