import { batch, computed, effect, signal, untracked } from '@preact/signals'
import { isOwnStudent, type Who } from '../../../contract/access.ts'
import { allowed, forEveryone, namedSchool, personKnown, usrRole } from '../person/session.ts'
import { ownSchool, type Subject, setSubject, state } from '../person/state.ts'
import { account } from '../service/connection.ts'
import { loadAnew } from '../work/entry.ts'
import { toast } from '../work/notices.ts'
import { bring, type Hindrance, lateCode, newBuild } from './lateCode.ts'
import { type Address, matchRoute, partsOf, type Route, type RouteRules, subjectIn, tidy, type View } from './route.ts'
import { lackingAt, subjectAt } from './subject.ts'
import { closeTop, step } from './wayBack.ts'

let table: readonly Route[] = []
let complete = false
let loadTable: () => Promise<readonly Route[]>
let coming: Promise<void> | undefined

/** Brings the whole table, once. */
const completeTable = () =>
  (coming ??= bring(loadTable, missed).then(all => {
    table = all
    complete = true
    if (!address.peek().route) arrive()
  }))

let visits = Date.now()

/** What an address opens and says. */
export function read({ pathname: path, search }: Pick<URL, 'pathname' | 'search'>): Omit<Address, 'visit'> {
  const { route, params } = matchRoute(table, path)
  const query = Object.fromEntries(new URLSearchParams(search))
  return { path, route, params, query, about: subjectIn(route, { ...query, ...params }) }
}

export const address = signal<Address>({ path: '/', route: undefined, params: {}, query: {}, about: {}, visit: 0 })

const arrive = () =>
  batch(() => {
    address.value = { ...read(location), visit: step().visit ?? 0 }
    namedSchool.value = address.value.about.school
    forEveryone.value = !!address.value.route?.ofSchool
  })

/** Screens ask for the current route by this name: its path with dots, such as "clsHome.:class". */
export const routeName = () => address.value.route?.path.slice(1).replaceAll('/', '.') ?? ''

/** All that the page is about, beside the school. */
export const subject = () => [state.class, state.student, state.employee, state.record, state.as]

/** Browsers tell of a step once it is taken. One that closes what lies over the page is taken back. */
function afterStep() {
  const { path, query, visit } = address.peek()
  const { first, visit: reached } = step()
  const stays = first && reached === visit
  if (closeTop()) {
    const search = new URLSearchParams(query).toString()
    history.pushState({ visit, [stays ? 'added' : 'inside']: true }, '', path + (search && `?${search}`))
  } else if (stays) history.back()
  else arrive()
}

let previous = '/'
/** The page that a visitor left or was turned away from: where signing in leads back to. */
export const cameFrom = () => previous
// What one person left is not where the next one signs in to.
account.subscribe(id => {
  if (id) previous = '/'
})

/** What goes along from page to page. A record does not: the next page's is of another kind. */
const carried = (): Partial<Subject> => {
  const { school, class: classId, student, employee, as } = state
  return { school, class: classId, student, employee, as }
}

/**
 * An address with all that its page is about: what it doesn't say is what the page that shows is about. Every link and every
 * step comes by here, so that a new tab, a reload and a bookmark show the same.
 */
export function whole(href: string, here: Partial<Subject> = carried()) {
  const [path = '', search] = href.split('?')
  const { route, params } = matchRoute(table, path)
  const query = new URLSearchParams(search)
  const says = (part: string) => part in params || query.has(part)
  if (here.school && here.school !== ownSchool.value && !says('s') && !says('school')) query.set('s', here.school)
  for (const [part, beside] of partsOf(route)) {
    if (says(part) || !here[part]) continue
    for (const each of [part, beside]) if (each && here[each]) query.set(each, here[each])
  }
  // Whoever is no family can only be staff.
  if (!isOwnStudent(usrRole.value, params.student ?? query.get('student') ?? undefined)) query.delete('as')
  return query.size ? `${path}?${query}` : path
}

/** Opens an address of the application. The one already shown is left as it is. */
export function go(href: string, { replace = false, here }: { replace?: boolean; here?: Partial<Subject> } = {}) {
  const next = new URL(whole(href, here), location.href)
  if (tidy(next.pathname) === tidy(location.pathname) && next.search === location.search) return
  if (!replace && !account.peek()) previous = location.pathname + location.search
  // A page that replaces another one leads back to where that one did.
  const { inside, added } = replace ? step() : { inside: true }
  history[replace ? 'replaceState' : 'pushState']({ visit: ++visits, inside, added }, '', next)
  arrive()
}

/** The page stays, and is about what has been chosen on it. */
export function choose(about: Partial<Subject>) {
  const { path, about: before } = address.peek()
  history.replaceState(history.state, '', whole(path, { ...before, school: state.school, ...about }))
  arrive()
}

/** One step back; home when there is none within the application. */
export function back() {
  if (step().inside) history.back()
  else go('/')
}

// Showing

const notFound: View = { layout: 'basicLayout1', regions: { main: 'notFound' } }
/** Notices and tiles lead to pages that a family has for each of its children. */
const whichChild: View = { layout: 'basicLayout1', regions: { main: 'whichChild' } }

/** What is to be shown at an address, or where to go instead. Rules that hold everywhere come first. */
function decide(at: Address): View | string | undefined {
  const { route } = at
  if (!route) {
    void completeTable()
    return complete ? notFound : undefined
  }
  const instead = everywhere(at)
  if (instead) return instead
  const { who = 'signedIn', feature } = route
  // Who is here isn't known for the first moment after a reload, nor whose the school is that an address names.
  if ((who !== 'anyone' || at.about.school) && !personKnown.value) return undefined
  if (!allowed(who)) return turnAway(at, who, route.otherwise)
  if (feature) {
    const { code } = switches()
    const about = subjectAt(at)
    if (!code?.isKnown(feature, about)) return undefined
    if (!code.shows(feature, about)) {
      queueMicrotask(() => toast.info('This is switched off at your school.'))
      return '/'
    }
  }
  if (entered !== at) {
    const lacking = lackingAt(at)
    if (lacking?.among?.length) return whichChild
    if (lacking) return turnToChoice(route, lacking.part)
    entered = at
    untracked(() => route.enter?.(at))
  }
  return route.show(at)
}

/** Visitors have no use for it. */
const switches = lateCode(() => import('../school/features.ts'))

function turnAway(at: Address, who: Who, otherwise: RouteRules['otherwise'] = 'signIn') {
  const visitor = account.value === null
  // Whoever signs out of a page is on the way home already.
  if (visitor && arrived.peek() === at) return undefined
  if (visitor) previous = location.pathname + location.search
  // The pages that only the operator has keep quiet about themselves.
  if (visitor ? otherwise === 'refused' : who.length)
    queueMicrotask(() => toast.error('You are not authorised', 'Error!'))
  return visitor && otherwise === 'signIn' ? '/sign-in2' : '/'
}

const named = { class: 'class', student: 'student', employee: 'employee', record: 'entry' }

function turnToChoice(route: RouteRules, lacking: keyof typeof named) {
  queueMicrotask(() => toast.info(`Please choose the ${named[lacking]} first.`))
  return listOf(route)
}

const listOf = ({ chosenIn = '/' }: RouteRules = {}) => (typeof chosenIn === 'function' ? chosenIn() : chosenIn)

/** The list from which this page's record is chosen. */
export const listHere = () => listOf(address.value.route)

/** For what follows a deletion. */
export const backToList = () => go(listHere(), { replace: true })

let everywhere: (at: Address) => string | undefined = () => undefined
/** The last address that was opened, and the last whose view was shown. */
let entered: Address | undefined
const arrived = signal<Address | undefined>(undefined)

export const view = signal<View | undefined>(undefined)
export const shown = computed(() => view.value?.regions)

/** The code of a page didn't come. Between two pages is the time to change to a new build; at the start it is the new one. */
function missed(why: Hindrance) {
  const isNews = view.peek()?.missing !== why
  view.value = { layout: 'basicLayout5', regions: {}, missing: why }
  if (why === newBuild && isNews && arrived.peek()) void loadAnew()
}

/**
 * Starts the router with the first addresses; `all` come with the first page of whoever is in, or when another one is asked for. `load`
 * brings the code of the screens before they show, so that the old page stays until the new one can take its place;
 * `rules` may send a person elsewhere from any address.
 */
export function startRouter(
  first: readonly Route[],
  all: typeof loadTable,
  load: (screens: string[], tell: typeof missed) => Promise<unknown> | undefined,
  rules: typeof everywhere,
) {
  table = first
  everywhere = rules
  loadTable = all
  if (!step().visit) history.replaceState({ ...history.state, visit: ++visits }, '')
  arrive()
  // What is closing in this moment goes first: it is no longer in the way.
  addEventListener('popstate', () => queueMicrotask(afterStep))
  effect(() => void setSubject(subjectAt(arrived.value)))

  let turn = 0
  effect(() => {
    const here = address.value
    const next = decide(here)
    const mine = ++turn
    if (next === undefined) return
    untracked(() => {
      if (typeof next === 'string')
        return queueMicrotask(
          () => mine === turn && go(next, { replace: true, here: { ...here.about, school: state.school } }),
        )
      const settle = () => {
        if (mine !== turn) return
        batch(() => {
          arrived.value = here
          view.value = next
        })
      }
      const code = load(Object.values(next.regions), why => mine === turn && missed(why))
      // The tiles and links of whoever is in go by what the table says.
      const addresses = !complete && account.peek() !== null && completeTable()
      if (code || addresses) void Promise.all([code, addresses]).then(settle)
      else settle()
    })
  })
}
