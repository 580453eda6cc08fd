import { computed, effect, signal, untracked } from '@preact/signals'
import type { Who } from '../../../contract/access.ts'
import { allowed, personKnown } from '../person/session.ts'
import { type State, type StateKey, setState, state } from '../person/state.ts'
import { account } from '../service/connection.ts'
import { Subs } from '../service/subscriptions.ts'
import { loadAnew } from '../work/kept.ts'
import { toast } from '../work/notices.ts'
import { bring, type Hindrance, lateCode, newBuild } from './lateCode.ts'
import { matchRoute, type Place, type Route, type RouteRules, tidy, type View } from './route.ts'
import type { PageName } from './screens.ts'
import { closeTop } from './wayBack.ts'

let table: readonly Route[] = []
let complete = false
/** Brings the whole table, until it has been asked for. */
let loadTable: (() => Promise<readonly Route[]>) | undefined

async function completeTable() {
  const load = loadTable
  if (!load) return
  loadTable = undefined
  table = await bring(load, why => !place.peek().route && missed(why))
  complete = true
  if (!place.peek().route) place.value = read()
}

let visits = Date.now()

const read = (): Place => ({
  path: location.pathname,
  ...matchRoute(table, location.pathname),
  query: Object.fromEntries(new URLSearchParams(location.search)),
  visit: visited().visit ?? ++visits,
})

export const place = signal<Place>({ path: '/', route: undefined, params: {}, query: {}, visit: 0 })

/**
 * Which class, student or record the screens are about. Each visit remembers it, so that going back and loading the page
 * anew lead to the same one.
 */
const context = [
  ...['school', 'role', 'crole', 'rolep', 'rolec', 'class', 'classname', 'student'],
  ...['employee', 'ssele', 'ssele1', 'sselone', 'classw', 'eventone', 'imgsel', 'iselect'],
  // The assessment in hand.
  'filter2',
] as StateKey[]

/** Screens ask for the current route by this name: its path with dots, such as "clsHome.:_id". */
export const routeName = () => place.value.route?.path.slice(1).replaceAll('/', '.') ?? ''

/** All that is chosen now, but for pictures: a form chooses those while it is being filled. */
export const chosen = () => context.filter(key => key !== 'imgsel' && key !== 'iselect').map(key => state[key])

/** The class, student or record that the present address is about. */
export function subject() {
  const { route, params } = place.value
  return [route?.needs && state[route.needs], params]
}

interface Visit {
  visit?: number
  /** Opened from within the application: there is a way back. */
  inside?: boolean
  context?: Partial<State>
  account?: string | null
}
const visited = () => (history.state ?? {}) as Visit

function rememberContext() {
  const now = Object.fromEntries(context.map(key => [key, state[key]]))
  const here = place.value
  // What a press sets before it leads on belongs to where it leads. Browsers run microtasks before the press gets there.
  setTimeout(() => {
    if (place.peek() !== here) return
    // Just after a reload nobody is known yet: the visit stays whose it was.
    const whose = account.peek() === undefined ? visited().account : account.peek()
    history.replaceState({ ...visited(), visit: here.visit, context: now, account: whose }, '')
  })
}

/** Browsers tell of a step once it is taken. One that closes what lies over the page is taken back. */
function afterStep() {
  if (!closeTop()) return returnTo()
  const { path, query, visit } = place.peek()
  const search = new URLSearchParams(query).toString()
  history.pushState({ visit, inside: true }, '', path + (search && `?${search}`))
  rememberContext()
}

function returnTo() {
  const { context, account: whose } = visited()
  if (context && (account.peek() === undefined || account.peek() === whose)) setState(context)
  place.value = read()
}

let previous = '/'
/** The page that a visitor left or was turned away from: where signing in leads back to. */
export const cameFrom = () => previous

/** Opens an address of the application. The one already shown is left as it is. */
export function go(address: string, { replace = false } = {}) {
  const next = new URL(address, location.href)
  if (tidy(next.pathname) === tidy(location.pathname) && next.search === location.search) return
  // What one person left is not where the next one signs in to.
  if (!replace) previous = visited().account ? '/' : location.pathname + location.search
  history[replace ? 'replaceState' : 'pushState']({ visit: ++visits, inside: true }, '', next)
  place.value = read()
}

/** One step back; home when there is none within the application. */
export function back() {
  if (visited().inside) history.back()
  else go('/')
}

// Showing

const notFound: View = { layout: 'basicLayout1', regions: { main: 'notFound' } }

/** What is to be shown at a place, or where to go instead. Rules that hold everywhere come first. */
function decide(at: Place): View | string | undefined {
  const { route } = at
  if (!route) {
    void completeTable()
    return complete ? notFound : undefined
  }
  const instead = everywhere(at)
  if (instead) return instead
  const { who = 'signedIn', feature, needs, chosenIn, set } = route
  // Who is here isn't known for the first moment after a reload. It sets the school, so the address has its say later.
  if ((who !== 'anyone' || set) && !personKnown.value) return undefined
  if (!allowed(who)) return turnAway(at, who, route.otherwise)
  if (needs && !state[needs] && !(needs in setBy(at))) {
    if (!route.ownerOf) return '/'
    const owner = route.ownerOf(at)
    if (owner === undefined) return undefined
    if (owner) setState({ [needs]: owner })
  }
  if (feature) {
    const { code } = switches()
    if (!code || !Subs.subscribe('sklweb', state.school!).ready.value) return undefined
    if (!code.shows(feature)) {
      queueMicrotask(() => toast.info('This is switched off at your school.'))
      return '/'
    }
  }
  if (entered !== at) {
    // Only on the way in: a page whose record goes while it shows says so itself.
    const [key, list] = chosenIn ?? []
    if (key && !state[key]) return typeof list === 'function' ? list() : list
    entered = at
    untracked(() => route.enter?.(at))
  }
  return route.show(at)
}

/** Visitors have no use for it. */
const switches = lateCode(() => import('../school/features.ts'))

function turnAway(at: Place, who: Who, otherwise: RouteRules['otherwise'] = 'signIn') {
  const visitor = account.value === null
  // Whoever signs out of a page is on the way home already.
  if (visitor && arrived === at) return undefined
  if (visitor) previous = location.pathname + location.search
  // The pages that only the operator has keep quiet about themselves.
  if (visitor ? otherwise === 'refused' : who.length)
    queueMicrotask(() => toast.error('You are not authorised', 'Error!'))
  return visitor && otherwise === 'signIn' ? '/sign-in2' : '/'
}

const setBy = (at: Place): Partial<State> => {
  const { set = {} } = at.route ?? {}
  return typeof set === 'function' ? set(at) : set
}

let everywhere: (at: Place) => string | undefined = () => undefined
/** The last place that was opened, and the last whose view was shown. */
let entered: Place | undefined
let arrived: Place | undefined

export const view = signal<View | undefined>(undefined)
export const shown = computed(() => view.value?.regions)

/** The code of a page didn't come. Between two pages is the time to change to a new build; at the start it is the new one. */
function missed(why: Hindrance) {
  const isNews = view.peek()?.missing !== why
  view.value = { layout: 'basicLayout5', regions: {}, missing: why }
  if (why === newBuild && isNews && arrived) void loadAnew()
}

/**
 * Starts the router with the first addresses; `all` follow once somebody is in, or when another one is asked for. `load`
 * brings the code of the screens before they show, so that the old page stays until the new one can take its place;
 * `rules` may send a person elsewhere from any address.
 */
export function startRouter(
  first: readonly Route[],
  all: NonNullable<typeof loadTable>,
  load: (screens: PageName[], tell: typeof missed) => Promise<unknown> | undefined,
  rules: typeof everywhere,
) {
  table = first
  everywhere = rules
  loadTable = all
  returnTo()
  // What is closing in this moment goes first: it is no longer in the way.
  addEventListener('popstate', () => queueMicrotask(afterStep))
  effect(rememberContext)

  let turn = 0
  effect(() => {
    const here = place.value
    const next = decide(here)
    if (next === undefined) return
    const mine = ++turn
    untracked(() => {
      if (typeof next === 'string') return queueMicrotask(() => mine === turn && go(next, { replace: true }))
      const settle = () => {
        if (mine !== turn) return
        if (arrived !== here) setState(setBy(here))
        arrived = here
        for (const [name, ...args] of here.route?.subscribe?.() ?? []) Subs.subscribe(name, ...(args as never))
        view.value = next
        if (account.peek()) void completeTable()
      }
      const loading = load(Object.values(next.regions), why => mine === turn && missed(why))
      if (loading) void loading.then(settle)
      else settle()
    })
  })
}
