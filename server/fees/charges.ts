import { type Classyear, isRoute, type RollLine } from '../../contract/classes/classyear.ts'
import { Classes } from '../../contract/classes/kinds.ts'
import { className } from '../../contract/classes/names.ts'
import { staysOf } from '../../contract/classes/stays.ts'
import { addDays, type Day, dateOf, daysBetween, formatDay } from '../../contract/days.ts'
import { FeeTemplates } from '../../contract/fees/kinds.ts'
import { type FeeTemplate, feeChosen, itemsIn, type TemplateItem } from '../../contract/fees/records.ts'
import { fareOf, latest, monthsOf, overlap, type Span, spanOf } from '../../contract/fees/schedule.ts'
import { isSameId } from '../../contract/ids.ts'
import { minus, times } from '../../contract/money.ts'
import { Students } from '../../contract/people/kinds.ts'
import { BusStops } from '../../contract/transport/kinds.ts'
import type { Records } from '../core/records/records.ts'
import { type Context, once } from '../core/rights/access.ts'
import { hasDayIn, isMain, type Place, placesIn, seriesOf } from './places.ts'

/**
 * What today's records ask of a student: each item on a day of which he was there, whole. A class doesn't ask again for what the one
 * before has asked, and of buses that asks in which he was first in a month.
 */

export interface Terms {
  classes: readonly Classyear[]
  templates: readonly FeeTemplate[]
  /** What a month on the bus costs, by the code of the stop. */
  rates: ReadonlyMap<string | undefined, string | undefined>
  /** The first day away of each student whose last day at the school is noted. */
  awayFrom?: ReadonlyMap<string, Day>
}

/** An item, or one month of it on the bus. */
export interface Charge extends Span {
  of: Classyear
  item: Omit<TemplateItem, 'year'> & { paycd: string }
  payIn: number
  isMonth?: boolean
  stop?: string | undefined
}

interface Listed extends Span {
  item: Charge['item']
  /** Those that it pays for on a bus, with the price of each for who has no fare. */
  months: (Span & { payIn: number })[]
}

type Priced = Pick<Place, 'of' | 'stay'>

/** The templates that a class names, for all or for one of its students. */
export const codesIn = ({ feeTemplate = [], studentList = [] }: Classyear) => [
  ...feeTemplate,
  ...studentList.flatMap(staysOf).flatMap(stay => stay.feeId || []),
]

/** Classes may also name a template by its id. */
export const isNamed = ({ code, _id }: FeeTemplate, codes: readonly (string | undefined)[]) =>
  codes.includes(code) || codes.includes(_id)

export class Charges {
  readonly classes: ReadonlyMap<string, Classyear>
  readonly #places: ReadonlyMap<string, Place[]>
  readonly #months: Listed[]
  /** Most students share theirs. */
  readonly #lists = new Map<string, Listed[]>()

  constructor(
    readonly terms: Terms,
    isMeant?: (student: string | undefined) => boolean,
  ) {
    this.classes = new Map(terms.classes.map(aClass => [aClass._id, aClass]))
    this.#places = placesIn(terms.classes, isMeant, terms.awayFrom)
    this.#months = monthsIn(terms)
  }

  placesOf = (student: string): readonly Place[] => this.#places.get(student) ?? []

  of(student: string): Charge[] {
    const places = this.placesOf(student)
    return places.flatMap((place, at) => {
      const asked = this.#asksFor(place)
      const others = places.filter(other => isFollowedBy(other, place))
      const wasIn = (span: Span) => (other: Place) => {
        const [then, now] = [latest(other.from, span.first), latest(place.from, span.first)]
        return hasDayIn(span, other) && (then < now || (then === now && places.indexOf(other) < at))
      }
      const isAskedBefore = (each: Listed) =>
        others.some(other => this.#listFor(other).some(old => isSameItem(old, each, asked) && wasIn(old)(other)))
      return asked
        .filter(each => hasDayIn(each, place))
        .flatMap((each): Charge[] => {
          const { item, months, first, last } = each
          if (!months.length) return isAskedBefore(each) ? [] : [{ of: place.of, item, first, last, payIn: item.payIn }]
          return months
            .filter(month => hasDayIn(month, place) && !others.some(wasIn(month)))
            .map(month => ({ of: place.of, item, ...month, isMonth: true, ...this.#fareFor(place) }))
            .filter(month => month.payIn)
        })
    })
  }

  /**
   * Where two classes ask different things for the same days: months and a quarter, or a picnic and a course. No record tells
   * whether one pays for the other.
   */
  beside(student: string): { old: Charge; next: Charge }[] {
    const places = this.placesOf(student)
    const moves = places.flatMap(from => places.flatMap(to => (isFollowedBy(from, to) ? [[from, to] as const] : [])))
    const charges = moves.length ? this.of(student).filter(({ isMonth }) => !isMonth) : []
    return moves.flatMap(([from, to]) => {
      const [known, asked] = [this.#listFor(from), this.#listFor(to)]
      const isSame = (old: Asked, next: Asked) => isSameItem(old, next, asked)
      const before = charges.filter(old => old.of === from.of && !asked.some(next => isSame(old, next)))
      const after = charges.filter(next => next.of === to.of && !known.some(old => isSame(old, next)))
      return after.flatMap(next => before.flatMap(old => (overlap(old, next) ? { old, next } : [])))
    })
  }

  /** Whether a class or bus asks for the item that the student hasn't left by that day. */
  isAskedSince = (day: Day, student: string, { item }: Charge) =>
    this.placesOf(student).some(
      place => day < place.until && this.#asksFor(place).some(each => each.item.paycd === item.paycd),
    )

  /** Whether a month after that day is charged to who boards at the stop. Without a fare there is nothing to charge. */
  hasFareFrom = (day: Day, of: Classyear, bstop: string | undefined) =>
    !this.fareAt(of._id, bstop) ||
    this.#asksFor({ of, stay: {} }).some(({ months }) => months.some(month => month.last >= day))

  #asksFor(place: Priced): Listed[] {
    const list = this.#listFor(place)
    const isUnlisted = isRoute(place.of) && !list.some(each => each.months.length)
    return isUnlisted ? [...list, ...this.#months] : list
  }

  /** Whether a template has the item, whoever is charged by it. */
  isListed = ({ of, item }: Charge) =>
    this.terms.templates.some(template => itemsIn(template, of.year).some(each => each.paycd === item.paycd))

  /** An own template takes the place of those of the class. Older rolls may hold a code that no template has. */
  #templatesFor({ of: { feeTemplate = [] }, stay: { feeId } }: Priced) {
    const { templates } = this.terms
    const own = feeId ? templates.filter(template => isNamed(template, [feeId])) : []
    return own.length ? own : templates.filter(template => isNamed(template, feeTemplate))
  }

  /** The route's own charge comes first. */
  fareAt(route: string, code: string | undefined) {
    const stop = this.classes.get(route)?.busStop?.find(each => each.code === code)
    return code ? fareOf(stop?.chrg, this.terms.rates.get(code)) : undefined
  }

  /** Who has a template that the route hasn't pays no fare. */
  #fareFor(place: Place) {
    const { of, stay } = place
    const isException = this.#templatesFor(place).some(template => !isNamed(template, of.feeTemplate ?? []))
    const payIn = isException ? undefined : this.fareAt(of._id, stay.bstop)
    return { stop: stay.bstop, ...(payIn !== undefined && { payIn }) }
  }

  #listFor(place: Priced): Listed[] {
    const { year = '' } = place.of
    const templates = this.#templatesFor(place)
    const key = JSON.stringify([year, isRoute(place.of), ...templates.map(template => template.code)])
    const known = this.#lists.get(key)
    if (known) return known
    const items = templates.flatMap(template => itemsIn(template, year))
    const list = isRoute(place.of) ? withMonths(items) : items.map(item => ({ item, ...spanOf([item]), months: [] }))
    this.#lists.set(key, list)
    return list
  }
}

type Asked = Span & Pick<Charge, 'item'>

/** By how many of its names it is known as the other. */
const likeness = ({ item: one }: Asked, { item: other }: Asked) =>
  (['paycd', 'uniqueId', 'title'] as const).filter(name => isSameId(one[name], other[name])).length

const isSameTime = (one: Span, other: Span) => one.first === other.first && one.last === other.last

/**
 * Whether an item is one that was asked before, for its whole time: by the id in its template, or else by its title. Templates may
 * have the same ids for different things, so of `all` for that time it has to be the most alike.
 */
export function isSameItem(old: Asked, item: Asked, all: readonly Asked[]) {
  const known = old.first <= item.first && item.last <= old.last && likeness(old, item)
  return !!known && all.every(each => !isSameTime(each, item) || likeness(old, each) <= known)
}

/** For routes whose templates ask for no months: those for which the main classes' fees run. */
function monthsIn({ classes, templates }: Terms): Listed[] {
  const codes = classes.filter(isMain).flatMap(({ feeTemplate = [] }) => feeTemplate)
  const items = templates.flatMap(each => (isNamed(each, codes) ? itemsIn(each, classes[0]?.year) : []))
  if (!items.length) return []
  const { first, last } = spanOf(items)
  return monthsOf(first, last).map(monthly)
}

function monthly(month: Span): Listed {
  const [uniqueId, paySt, payEn] = [formatDay(month.first, 'YYYY-MM'), dateOf(month.first), dateOf(month.last)]
  const title = `Transport Fee ${formatDay(paySt, 'MMMM YYYY')}`
  const item = { uniqueId, paycd: `BUS-${uniqueId}`, title, payIn: 0, paySt, payEn, validSt: paySt, validEn: payEn }
  return { item, ...month, months: [{ ...month, payIn: 0 }] }
}

/** Main classes take each other's place, and so do buses. A group stands for itself, but for who is moved to the next one. */
const isFollowedBy = (old: Place, next: Place) =>
  old !== next && (seriesOf(old.of) === seriesOf(next.of) || old.stay.movedTo === next.of._id)

/** Of items for the same months on a bus the shortest pays for them, beside a pass for the year. */
function withMonths(items: readonly Charge['item'][]): Listed[] {
  const paid: Span[] = []
  const lengthOf = ({ paySt, payEn }: Charge['item']) => daysBetween(paySt, payEn)
  const inOrder = items.toSorted((one, other) => lengthOf(one) - lengthOf(other))
  return inOrder.map(item => {
    const all = lengthOf(item) < 27 ? [] : monthsOf(item.paySt, item.payEn)
    const upTo = (count: number) => times(item.payIn, count / all.length)
    const shares = all.map((month, at) => ({ ...month, payIn: minus(upTo(at + 1), upTo(at)) }))
    const months = shares.filter(month => !paid.some(other => overlap(month, other)))
    paid.push(...months)
    return { item, ...spanOf([item]), months }
  })
}

export const ratesIn = (store: Records, schoolID: string | undefined): Terms['rates'] =>
  new Map(store.find(BusStops, { schoolID }).map(stop => [stop.code, stop.rates]))

export const termsIn = (store: Records, schoolID: string, year: string): Terms => ({
  classes: store.find(Classes, { schoolID, year }),
  templates: store.find(FeeTemplates, { schoolID }),
  rates: ratesIn(store, schoolID),
  awayFrom: new Map(
    store
      .find(Students, { schoolID, status: true, dol: { $exists: true } })
      .map(({ _id, dol }) => [_id, addDays(dol!, 1)]),
  ),
})

const chargesByYear = once(() => new Map<string, Charges>())

/** What to tell of a passenger whose months on the bus nobody is asked for. */
export function fareProblem(context: Context, route: Classyear, stop: string | undefined, day: Day) {
  const { schoolID = '', year = '' } = route
  const known = chargesByYear(context)
  const charges = known.get(year) ?? new Charges(termsIn(context.store, schoolID, year), () => false)
  known.set(year, charges)
  if (charges.hasFareFrom(day, route, stop)) return undefined
  return `${className(route)} charges no fare from ${formatDay(day)} on: no fee template says for which months. Give the route one that does.`
}

/**
 * What was chosen for a student in one class, in the next of the same year: an own template goes along, but one that the class
 * has itself only where the next class has it as well.
 */
export function feeCarried(store: Records, line: RollLine, from: Classyear, to: Classyear) {
  const feeId = feeChosen(from, line)
  const template = feeId && store.find(FeeTemplates, { schoolID: to.schoolID }).find(each => isNamed(each, [feeId]))
  if (!template || from.year !== to.year || from.typeOfClass !== to.typeOfClass) return undefined
  return isNamed(template, to.feeTemplate ?? []) || !isNamed(template, from.feeTemplate ?? []) ? feeId : undefined
}
