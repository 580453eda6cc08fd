// @vitest-environment jsdom
import { beforeEach, expect, test, vi } from 'vitest'
import type { Role } from '../../../contract/access.ts'
import { allowed } from '../person/session.ts'
import { clearState, state } from '../person/state.ts'
import { Users, UsrRole } from '../service/caches.ts'
import { account } from '../service/connection.ts'
import { toasts } from '../work/notices.ts'
import { fromPath, matchRoute, page, pair, SmallScreen } from './route.ts'
import { go, startRouter, view } from './router.ts'

vi.mock('../service/deviceStore.ts', () => ({ groundLData: { clear() {} } }))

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
  pair('/clsHome/:_id', { left: 'clsHome', screen: 'clsEvent', set: fromPath('class') }),
  page('/code', { screen: 'invCodeDetail', chosenIn: ['ssele', '/myOwn'] }),
  page('/event', {
    screen: 'eventDetail',
    chosenIn: ['eventone', () => (allowed(['finance']) ? '/office' : '/clsInfo')],
  }),
  page('/stdFeeInfo/', { screen: 'stdFee' }),
  page('/one/:id/:nt', { screen: 'stdInfo' }),
]
startRouter(
  routes,
  async () => routes,
  () => undefined,
  () => undefined,
)

function signInAs(...roles: Role[]) {
  Users.deliver([{ _id: 'someone', createdAt: new Date(), roles: roles.map(role => ({ role })) }], [])
  UsrRole.deliver([{ _id: 'role', userId: 'someone', schoolId: 'GRN', oDate: new Date() }], [])
  account.value = 'someone'
}

const settled = () => new Promise(resolve => setTimeout(resolve))

beforeEach(async () => {
  account.value = null
  clearState('class', 'ssele')
  go('/')
  await settled()
  toasts.value = []
})

test.each([
  ['/aboutUs', '/aboutUs', {}],
  ['/ABOUTus/', '/aboutUs', {}],
  ['/stdfeeinfo', '/stdFeeInfo/', {}],
  ['/clsHome/GRN-2026-5-A/', '/clsHome/:_id', { _id: 'GRN-2026-5-A' }],
  ['/clshome/GRN-2026-Choir%20%26%20Band', '/clsHome/:_id', { _id: 'GRN-2026-Choir & Band' }],
  ['/clsHome/100%', '/clsHome/:_id', { _id: '100%' }],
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

test.each<[who: string, roles: Role[] | undefined, address: string, ends: string, told?: string]>([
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
  ['a teacher without a class', ['teacher'], '/clsInfo', '/'],
  ['a visitor', undefined, '/code', '/sign-in2'],
  ['a teacher without a record', ['teacher'], '/code', '/myOwn'],
  ['an accountant without a record', ['finance'], '/event', '/office'],
  ['a teacher without a record or a class', ['teacher'], '/event', '/'],
  ['a teacher', ['teacher'], '/clsHome/GRN-2026-5-A', '/clsHome/GRN-2026-5-A'],
])('%s with the roles %s who opens %s ends at %s', async (_, roles, address, ends, told) => {
  if (roles) signInAs(...roles)
  go(address)
  await settled()
  expect(location.pathname).toBe(ends)
  expect(toasts.value.map(toast => toast.text)).toEqual(told ? [told] : [])
})

test('a class, once chosen, is what the next pages are about: beside its home where there is room', async () => {
  signInAs('teacher')
  go('/clsHome/GRN-2026-5-A')
  await settled()
  expect(state.class).toBe('GRN-2026-5-A')
  go('/clsInfo')
  await settled()
  expect(view.value?.regions).toEqual({ left: 'clsHome', right: 'clsInfo' })
  SmallScreen.value = true
  expect(view.value?.regions).toEqual({ main: 'clsInfo' })
})

test('going back leads to the student whom the page was about', async () => {
  signInAs('teacher')
  state.student = 'first'
  go('/myOwn')
  await settled()
  // A press sets what the next page is about. Browsers run microtasks before they follow its link.
  state.student = 'second'
  await Promise.resolve()
  go('/quiet')
  await settled()
  expect(state.student).toBe('second')
  history.back()
  await expect.poll(() => location.pathname).toBe('/myOwn')
  expect(state.student).toBe('first')
})

test('a page stays when its record is let go, and going back brings the record along', async () => {
  signInAs('teacher')
  state.ssele = 'chosen'
  go('/code')
  await settled()
  state.ssele = undefined
  await Promise.resolve()
  expect(location.pathname).toBe('/code')
  go('/quiet')
  await settled()
  history.back()
  await expect.poll(() => state.ssele).toBe('chosen')
  await settled()
  expect(location.pathname).toBe('/code')
})

test('whoever signs out of a guarded page is not scolded for it', async () => {
  signInAs('finance')
  go('/office')
  await settled()
  account.value = null
  await settled()
  expect(toasts.value).toEqual([])
})
