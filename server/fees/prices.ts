import { type Classyear, isRoute, type StObj } from '../../contract/classes/classyear.ts'
import { type Day, dateOf, dayOf, formatDay } from '../../contract/days.ts'
import { FeeTemplates } from '../../contract/fees/kinds.ts'
import type { FeeTemplate, SchemaFee1 } from '../../contract/fees/records.ts'
import { fareOf, instalmentsAmong, itemsIn, monthsOf, type Span, sameDays } from '../../contract/fees/schedule.ts'
import { BusStops } from '../../contract/transport/kinds.ts'
import { isEnteredOn } from '../classes/members/stays.ts'
import type { Records } from '../core/records/records.ts'
import { always, type Place, pastOf } from './places.ts'

/** What a place costs for a whole year, by the terms that held in each period. */

type Listed = SchemaFee1 & { paycd: string }

/** An item with the months that it pays for. An extra has none. */
export interface Due {
  item: Listed
  span: Span
  /** How many months the item's price is for. */
  length: number
  months: Span[]
}

export const listed = (code: string, items: readonly SchemaFee1[]): Listed[] =>
  items.map(item => ({ ...item, paycd: `${code}-${item.uniqueId}` }))

/** Classes may also name a template by its id. */
export const isNamed = ({ code, _id }: FeeTemplate, codes: readonly (string | undefined)[]) =>
  codes.includes(code) || codes.includes(_id)

/** By the code of the stop. */
export type Rates = ReadonlyMap<string | undefined, string | undefined>

export const ratesIn = (store: Records, schoolID: string | undefined): Rates =>
  new Map(store.find(BusStops, { schoolID }).map(stop => [stop.code, stop.rates]))

export const presentFare = (aClass: Classyear, { bstop }: StObj, rates: Rates) =>
  isRoute(aClass) && bstop
    ? fareOf(aClass.busStop?.find(stop => stop.code === bstop)?.chrg, rates.get(bstop))
    : undefined

/** What these add to the dues before them: nothing that was over by that day, and no month or extra for a second time. */
export function following(dues: readonly Due[], before: readonly Due[], since: Day): Due[] {
  const paidFor = before.flatMap(due => due.months)
  const isNew = ({ first }: Span) => !paidFor.some(month => month.first <= first && first <= month.last)
  const isLike = ({ item }: Due, { item: other, length }: Due) =>
    item.paycd === other.paycd || (!length && sameDays(item, other))
  return dues
    .filter(due => due.span.last >= since)
    .map(due => ({ ...due, months: due.months.filter(isNew) }))
    .filter(due => (due.length ? due.months.length : !before.some(other => isLike(due, other))))
}

/** What is over by that day stays, and the new dues take the rest: also the months of an instalment that was running. */
function exchanged(old: readonly Due[], fresh: readonly Due[], day: Day) {
  const over = old.filter(due => due.span.last < day)
  const wanted = fresh.filter(due => due.length || due.span.last >= day)
  return [...over, ...following(wanted, over, always)]
}

/**
 * Only these changed a price. Templates for a class that had none gave it its first price, and those changed on the day of
 * entry never held for this student.
 */
const changesDuring = ({ past, stay, from }: Place) =>
  past.templates.filter(({ until, codes }) => codes.length && until > from && !isEnteredOn(until, stay))

/**
 * What was chosen for a student in one class, in the next of the same year: an own template goes along, but one that the class
 * had itself only where the next class has it as well.
 */
export function feeCarried(store: Records, { feeId }: StObj, from: Classyear, to: Classyear) {
  const template = feeId && store.find(FeeTemplates, { schoolID: to.schoolID }).find(each => isNamed(each, [feeId]))
  if (!template || from.year !== to.year || from.typeOfClass !== to.typeOfClass) return undefined
  const codes = [from.feeTemplate ?? [], ...pastOf(store, from).templates.map(each => each.codes)].flat()
  return isNamed(template, to.feeTemplate ?? []) || !isNamed(template, codes) ? feeId : undefined
}

/** The prices of a school as they stand. Most students share theirs, so each list is worked out once. */
export class Prices {
  readonly #templates: FeeTemplate[]
  readonly #rates: Rates
  readonly #known = new Map<string, Due[]>()

  constructor(store: Records, schoolID: string) {
    this.#templates = store.find(FeeTemplates, { schoolID })
    this.#rates = ratesIn(store, schoolID)
  }

  /**
   * A student's own template takes the place of those of the class. Where the class got other templates meanwhile, the
   * periods that were over by then keep theirs.
   */
  duesOf(place: Place): Due[] {
    const changes = this.#ownOf(place) ? [] : changesDuring(place)
    let dues = this.#dues(place, changes[0]?.codes)
    for (const [at, { until: day }] of changes.entries())
      if (day < place.until) dues = exchanged(dues, this.#dues(place, changes[at + 1]?.codes), day)
    return dues
  }

  hasInstalments = (place: Place) => this.#dues(place).some(due => due.length)

  /** What a month on the route cost this passenger on that day. Who has an own template pays no fare. */
  fareOn(day: Day, place: Place) {
    if (this.#ownOf(place)) return undefined
    const { of, past, studentID, stay } = place
    const held = <T extends { until: Day; from?: Day; studentID?: string }>(notes: T[] = []) =>
      notes.find(note => note.studentID === studentID && note.from! <= day && day < note.until)
    const older = held(past.fares)
    if (older) return older.fare
    const { stop: bstop } = held(past.stops) ?? { stop: stay.bstop }
    const former = past.rates?.find(note => note.stop === bstop && day < note.until)
    return former ? former.fare : presentFare(of, { bstop }, this.#rates)
  }

  /** An instalment for each month, for a route whose templates have none. Only the fare gives them a price. */
  monthly({ first, last }: Span): Due[] {
    return this.#once([first, last], () =>
      monthsOf(first, last).map(month => {
        const [uniqueId, paySt, payEn] = [formatDay(month.first, 'YYYY-MM'), dateOf(month.first), dateOf(month.last)]
        const item = {
          uniqueId,
          paycd: `BUS-${uniqueId}`,
          title: `Transport Fee ${formatDay(paySt, 'MMMM YYYY')}`,
          payIn: 0,
          paySt,
          payEn,
          validSt: paySt,
          validEn: payEn,
        }
        return { item, span: month, length: 1, months: [month] }
      }),
    )
  }

  /** Older rolls may hold a code that no template has. */
  #chosenFor = ({ feeId }: StObj) => (feeId ? this.#templates.find(template => isNamed(template, [feeId])) : undefined)

  /** The template of a student who is an exception. One that the class had itself, while the student was there, makes none. */
  #ownOf(place: Place) {
    const chosen = this.#chosenFor(place.stay)
    const codes = [place.of.feeTemplate ?? [], ...changesDuring(place).map(each => each.codes)].flat()
    return chosen && !isNamed(chosen, codes) ? chosen : undefined
  }

  /** Of several templates of the class, the student's is the one that was chosen. There is no choice from one. */
  #codesFor(place: Place, codes: string[]) {
    const chosen = this.#ownOf(place) ?? (codes.length > 1 ? this.#chosenFor(place.stay) : undefined)
    return chosen ? [chosen.code] : codes
  }

  #dues(place: Place, formerCodes?: string[]) {
    const { year = '', feeTemplate = [] } = place.of
    const codes = this.#codesFor(place, formerCodes ?? feeTemplate)
    const fare = this.fareOn(place.from, place)
    return this.#once([codes, year, fare], () => {
      const named = this.#templates.filter(template => isNamed(template, codes))
      const items = named.flatMap(template => listed(template.code, itemsIn(template, year)))
      const instalments = instalmentsAmong(items, fare)
      return items.map(item => {
        const months = instalments.includes(item) ? monthsOf(item.paySt, item.payEn) : []
        return { item, span: { first: dayOf(item.paySt), last: dayOf(item.payEn) }, length: months.length, months }
      })
    })
  }

  #once(question: unknown[], workOut: () => Due[]) {
    const key = JSON.stringify(question)
    if (!this.#known.has(key)) this.#known.set(key, workOut())
    return this.#known.get(key)!
  }
}
