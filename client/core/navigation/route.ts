import { signal } from '@preact/signals'
import type { Who } from '../../../contract/access.ts'
import type { Publication, Publications } from '../../../contract/index.ts'
import type { FeatureName } from '../../../contract/setup/features.ts'
import type { State, StateKey } from '../person/state.ts'
import type { Hindrance } from './lateCode.ts'
import type { PageName } from './screens.ts'

/** Where the person is: an address, the route it opens, and what the address says. */
export interface Place {
  path: string
  route: Route | undefined
  params: Record<string, string>
  query: Record<string, string>
  /** Tells one visit of an address from the next. */
  visit: number
}

export type LayoutName =
  | 'basicLayout'
  | 'basicLayout1'
  | 'basicLayout2'
  | 'basicLayout21'
  | 'basicLayout3'
  | 'basicLayout4'
  | 'basicLayout5'
  | 'basicLayout7'
  | 'basicLayout711'
  | 'basicLayout8'
  | 'basicLayout9'
  | 'basicLayoutPrint'

export type RegionName = 'full' | 'left' | 'before' | 'main' | 'after' | 'middle' | 'right'

/** What an address shows: a layout with a screen in each region. */
export interface View {
  layout: LayoutName
  regions: Partial<Record<RegionName, PageName>>
  /** Why their code isn't here. */
  missing?: Hindrance
}

type Subscribed = { [P in Publication]: [P, ...Parameters<Publications[P]>] }[Publication]

export interface RouteRules {
  /** Whoever is signed in, unless the row says otherwise. */
  who?: Who
  /** What it belongs to: closed to everybody from whom that is switched off. */
  feature?: FeatureName
  /** Where a visitor goes who may not open it: to sign in and then come back, home, or home with a word about it. */
  otherwise?: 'signIn' | 'home' | 'refused'
  /** State keys that the visit sets. */
  set?: Partial<State> | ((place: Place) => Partial<State>)
  /** What the screen is about. Nobody gets there without having chosen it. */
  needs?: StateKey
  /** Tells that from the address, as in a new tab: nothing while it isn't known, null where there is none. */
  ownerOf?: (place: Place) => string | null | undefined
  /** The key of the record that it shows, and the list where that is chosen: who comes without one is led there. */
  chosenIn?: [key: StateKey, list: string | (() => string)]
  subscribe?: () => Subscribed[]
  /** Runs once when the address is opened to somebody who may, before it shows. */
  enter?: (place: Place) => void
}

export interface Route extends RouteRules {
  path: string
  /** The view, or the address to go to instead; nothing while that isn't known. Runs again when what it reads changes. */
  show: (place: Place) => View | string | undefined
}

/** Whether the window is as the query says, now and whenever that changes. */
function fits(query: string) {
  const media = globalThis.matchMedia?.(query)
  const now = signal(!!media?.matches)
  media?.addEventListener('change', ({ matches }) => {
    now.value = matches
  })
  return now
}

/** One panel instead of two. */
export const SmallScreen = fits('(width <= 780px)')
/** Room for menus in the top bar. */
export const WideScreen = fits('(width >= 992px)')

interface Row extends RouteRules {
  screen: PageName
}

/** What the screens on the left are about. */
const subjects: Partial<Record<PageName, StateKey>> = {
  clsHome: 'class',
  infirmIns: 'class',
  staffHome: 'employee',
  stdHome: 'student',
  stdAchievements: 'student',
  stdFee: 'student',
  stdFeeOne: 'student',
  stdInternal: 'student',
  stdResults: 'student',
  stdReviews: 'student',
  MedicalShow: 'student',
}

/** Two panels where there is room, else one: what the right one shows, or another screen in its place. */
export const split = (left: PageName, right: PageName, small = right): View =>
  SmallScreen.value
    ? { layout: 'basicLayout5', regions: { main: small } }
    : { layout: 'basicLayout4', regions: { left, right } }

/** The list or home on the left stays while the right panel changes. */
export const pair = (
  path: string,
  { left, screen, small, ...rules }: Row & { left: PageName; small?: PageName },
): Route => ({
  path,
  needs: subjects[left],
  ...rules,
  show: () => split(left, screen, small),
})

const fixed =
  (layout: LayoutName) =>
  (path: string, { screen, ...rules }: Row): Route => ({
    path,
    ...rules,
    show: () => ({ layout, regions: { main: screen } }),
  })

/** One panel on any screen. */
export const panel = fixed('basicLayout5')
/** The same in the router's default layout. */
export const page = fixed('basicLayout1')
/** Nothing but the screen, for paper. */
export const print = fixed('basicLayoutPrint')
/** In a layout of its own. */
export const inLayout = (layout: LayoutName, path: string, row: Row) => fixed(layout)(path, row)

/** Sets these keys to what the address ends in. */
export const fromPath =
  (...keys: StateKey[]) =>
  ({ params }: Place): Partial<State> =>
    Object.fromEntries(keys.map(key => [key, Object.values(params)[0]]))

/** The code of the school that the address names. */
export const schoolIn = ({ params }: Place) => params._id!.toUpperCase()

export const tidy = (path: string) => path.replace(/\/+$/, '') || '/'

/** The route that an address opens, whatever its letter case and with or without a slash at its end. */
export function matchRoute(routes: readonly Route[], path: string) {
  const asked = tidy(path).split('/')
  for (const route of routes) {
    const steps = tidy(route.path).split('/')
    if (steps.length !== asked.length) continue
    const params: Record<string, string> = {}
    const fits = steps.every((step, i) => {
      const part = asked[i]!
      if (!step.startsWith(':')) return step.toLowerCase() === part.toLowerCase()
      params[step.slice(1)] = decode(part)
      return part !== ''
    })
    if (fits) return { route, params }
  }
  return { route: undefined, params: {} }
}

function decode(part: string) {
  try {
    return decodeURIComponent(part)
  } catch {
    return part
  }
}
