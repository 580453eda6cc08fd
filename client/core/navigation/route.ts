import { signal } from '@preact/signals'
import type { Who } from '../../../contract/access.ts'
import type { FeatureName } from '../../../contract/setup/features.ts'
import { groupBy } from '../../../contract/sums.ts'
import type { Subject } from '../person/state.ts'
import type { Hindrance } from './lateCode.ts'

/** Where the person is: an address, the route it opens, and what the address says. */
export interface Address {
  path: string
  route: Route | undefined
  params: Record<string, string>
  query: Record<string, string>
  about: Partial<Subject>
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
  regions: Partial<Record<RegionName, string>>
  /** Why their code isn't here. */
  missing?: Hindrance
}

export interface RouteRules {
  /** Whoever is signed in, unless the row says otherwise. */
  who?: Who
  /** What it belongs to: closed to everybody from whom that is switched off. */
  feature?: FeatureName
  /** Where a visitor goes who may not open it: to sign in and then come back, home, or home with a word about it. */
  otherwise?: 'signIn' | 'home' | 'refused'
  /** It is a school's page for everyone: the address says whose, also to people of other schools. */
  ofSchool?: boolean
  /** What the page is about, beside the school and what its path, the home on its left and `chosenIn` tell. */
  about?: Part
  /** What it is about besides if that is known. */
  perhaps?: Part
  /** The list in which the page's record is chosen: who comes without one is led there, and otherwise home. */
  chosenIn?: string | (() => string)
  /** Runs once when the address is opened to somebody who may, before it shows. */
  enter?: (at: Address) => void
}

export interface Route extends RouteRules {
  path: string
  /** The view, or the address to go to instead; nothing while that isn't known. Runs again when what it reads changes. */
  show: (at: Address) => View | string | undefined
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
  screen: string
}

/** Two panels where there is room, else one: what the right one shows, or another screen in its place. */
export const split = (left: string, right: string, small = right): View =>
  SmallScreen.value
    ? { layout: 'basicLayout5', regions: { main: small } }
    : { layout: 'basicLayout4', regions: { left, right } }

/** What the homes are about, and the pages beside them. */
const homes: Partial<Record<string, Part>> = { clsHome: 'class', stdHome: 'student', staffHome: 'employee' }

/** The list or home on the left stays while the right panel changes. */
export const pair = (
  path: string,
  { left, screen, small, about = homes[left], ...rules }: Row & { left: string; small?: string },
): Route => ({
  path,
  ...rules,
  about,
  show: () => split(left, screen, small),
})

/** In a layout of its own. */
export const inLayout = (layout: LayoutName, path: string, { screen, ...rules }: Row): Route => ({
  path,
  ...rules,
  show: () => ({ layout, regions: { main: screen } }),
})
/** One panel on any screen. */
export const page = (path: string, row: Row) => inLayout('basicLayout5', path, row)
/** Nothing but the screen, for paper. */
export const print = (path: string, row: Row) => inLayout('basicLayoutPrint', path, row)

type Part = 'class' | 'student' | 'employee' | 'record'

/** What may stand beside a part: the child for whom a family looks at a class, and as whom one looks at a student. */
const beside: Partial<Record<Part, 'student' | 'as'>> = { class: 'student', student: 'as' }

/** What a page can't be without. */
export function neededBy({ path, about, chosenIn }: Route) {
  const inPath = /:(class|student|record)$/.exec(path)?.[1]
  return [...new Set([about, inPath, chosenIn && 'record'])].filter(part => !!part) as Part[]
}

/** What the page of a route is about, each part with the one that may stand beside it. */
export const partsOf = (route: Route | undefined) =>
  route ? [neededBy(route), route.perhaps ?? []].flat().map(part => [part, beside[part]] as const) : []

/** What an address says that its page is about. */
export function subjectIn(route: Route | undefined, values: Record<string, string>): Partial<Subject> {
  const subject: Partial<Subject> = { school: (values.s ?? values.school)?.toUpperCase() || undefined }
  for (const part of partsOf(route).flat()) if (part && values[part]) subject[part] = values[part]
  return subject
}

export const tidy = (path: string) => path.replace(/\/+$/, '') || '/'

const firstStep = (path: string) => path.split('/')[1]!.toLowerCase()

/** Every link asks for its route. */
const shelves = new WeakMap<readonly Route[], Map<string, Route[]>>()
function routesLike(routes: readonly Route[], path: string) {
  const shelf = shelves.get(routes) ?? groupBy(routes, route => firstStep(route.path))
  shelves.set(routes, shelf)
  return shelf.get(firstStep(path)) ?? []
}

/** The route that an address opens, whatever its letter case and with or without a slash at its end. */
export function matchRoute(routes: readonly Route[], path: string) {
  const asked = tidy(path).split('/')
  for (const route of routesLike(routes, path)) {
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
  return { route: undefined, params: {} as Record<string, string> }
}

function decode(part: string) {
  try {
    return decodeURIComponent(part)
  } catch {
    return part
  }
}
