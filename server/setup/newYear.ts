/*
 * Turns a school over to its next year and gathers what nobody has renewed for it. The daily job
 * compares the year that today belongs to with the stored one and, where they differ, writes the
 * new year and drops the two fields that announced it. A changed beginning is carried on to the
 * classes of the next year. The list of what is left behind is built in one place, both for the
 * administrators' call and for the message about the new year.
 */
import { LeaveTypes } from '../../contract/attendance/kinds.ts'
import { type Classyear, isRoute } from '../../contract/classes/classyear.ts'
import { Classes } from '../../contract/classes/kinds.ts'
import { className } from '../../contract/classes/names.ts'
import { yearOn } from '../../contract/classes/years.ts'
import { today } from '../../contract/days.ts'
import { FeeTemplates } from '../../contract/fees/kinds.ts'
import { itemsIn } from '../../contract/fees/records.ts'
import { Students } from '../../contract/people/kinds.ts'
import { compare } from '../../contract/query.ts'
import { Schools } from '../../contract/setup/kinds.ts'
import type { School } from '../../contract/setup/school.ts'
import { countBy } from '../../contract/sums.ts'
import { changeMembership } from '../classes/members/membership.ts'
import { isSameDay } from '../classes/members/stays.ts'
import { holdersOf, notify } from '../core/outgoing/notify.ts'
import { takeBackNews } from '../core/outgoing/told.ts'
import type { Records } from '../core/records/records.ts'
import { type Handlers, only } from '../core/rights/access.ts'
import { unopened } from '../fees/recalculation.ts'

/**
 * Whatever is neither a main class nor a route counts as a group. The three words are also the
 * headings by which `leftBehind` filters, so they must be changed in both places or those classes
 * drop out of its list.
 */
const kindOf = (aClass: Classyear) =>
  aClass.typeOfClass === 'Main' ? 'Classes' : isRoute(aClass) ? 'Bus routes' : 'Groups'

/** Who came to a class after its promotion was left out of that: how many in each are in none of the new year. */
function stayingBehind(store: Records, schoolID: string, year: string, type: 'Main' | 'BusRoute') {
  const staying = store.find(Students, { schoolID, status: true }).filter(({ dol }) => !dol)
  const places = staying.map(({ currClasses = [] }) => currClasses.filter(each => each.type === type))
  // A place in this year or a later one takes a student out of the count. Otherwise the first
  // place of this type gives the name, and a student without any adds nothing, so nobody is missed
  // on a bus who never had a route. Two students whose first place is 5-A give “5-A (2)”.
  const last = places.flatMap(all => (all.some(each => each.year! >= year) ? [] : (all[0]?.cls ?? [])))
  return [...countBy(last, name => name)].map(([name, count]) => `${name} (${count})`)
}

/** What a school has not renewed for a year: it goes on as before, or charges nobody. */
function leftBehind(store: Records, schoolID: string, year: string): string[] {
  const classes = store.find(Classes, { schoolID, status: true })
  // Kind and name must both agree: a new group called 5-A does not renew the class 5-A.
  const isRenewed = (old: Classyear) =>
    classes.some(each => each.year === year && kindOf(each) === kindOf(old) && className(each) === className(old))
  // Any earlier year counts, not just the last one, as long as the class is still active.
  const former = classes.filter(each => each.year! < year)
  const ofYear = classes.filter(each => each.year === year)
  // Only templates that a class of this year uses are asked for their dates further down.
  const codes = new Set(ofYear.flatMap(each => each.feeTemplate ?? []))
  const waiting = unopened(store, schoolID, year)
  // Each heading goes with its names. Plain counts are wrapped as a single name, and zero as an
  // empty list, so that all of them pass through the same formatting.
  const found: [what: string, names: string[]][] = [
    ...['Classes', 'Groups', 'Bus routes'].map((kind): [string, string[]] => [
      `${kind} that nobody has added for ${year}`,
      former.filter(each => kindOf(each) === kind && !isRenewed(each)).map(className),
    ]),
    [`Students who are in no class of ${year}`, stayingBehind(store, schoolID, year, 'Main')],
    [`Students who are on no bus route of ${year}`, stayingBehind(store, schoolID, year, 'BusRoute')],
    [
      `Classes of ${year} without a fee template`,
      ofYear.filter(each => each.typeOfClass === 'Main' && !each.feeTemplate?.length).map(className),
    ],
    [
      `Fee templates without dates for ${year}`,
      store
        .find(FeeTemplates, { schoolID })
        .flatMap(each => (codes.has(each.code) && !itemsIn(each, year).length ? each.code : [])),
    ],
    [`Students who owe nothing for ${year} until “Recalc Fee All” is run`, waiting ? [`${waiting}`] : []],
    [
      `Types of leave of an earlier year`,
      store.find(LeaveTypes, { schoolID }).flatMap(each => (each.leaveYear < year ? each.code : [])),
    ],
    [
      'Former classes, groups and bus routes that stay open until they are “Inactive” in the list under “Load in Excel format”',
      former.length ? [`${former.length}`] : [],
    ],
  ]
  // A heading without names gives no sentence. Names are made unique first, since a class left
  // open in two former years would otherwise appear twice.
  return found.flatMap(([what, names]) =>
    names.length ? `${what}: ${[...new Set(names)].sort(compare).join(', ')}.` : [],
  )
}

/** The next year begins on the day that the office has said. */
export function daily(store: Records) {
  for (const school of store.find(Schools)) {
    const currYear = yearOn(school, today())
    if (currYear !== school.currYear)
      store.update(Schools, school._id, { set: { currYear }, unset: ['nextYear', 'nextYearStDt'] })
  }
}

/** Its classes begin with it, but for those that were given another day. */
export function followBeginning(store: Records, school: School, { nextYearStDt: before }: School) {
  const { _id: schoolID, nextYearStDt: validStDt } = school
  // Nothing follows when the date was removed or still falls on the same day.
  if (!validStDt || isSameDay(validStDt, before)) return
  changeMembership(store, rolls => {
    // With a beginning moved from 1 to 5 April, a class dated 1 April or not dated moves to the
    // 5th, while one dated 10 April stays.
    for (const aClass of store.find(Classes, { schoolID, year: school.nextYear }))
      if (!aClass.validStDt || isSameDay(aClass.validStDt, before)) rolls.change(aClass._id, { validStDt })
  })
}

/** The list stays with the office when the year has begun. */
export function tellOfNewYear(store: Records, { _id: schoolId, currYear = '' }: School) {
  const left = leftBehind(store, schoolId, currYear)
  const text = [`The school year ${currYear} has begun.`, ...left].join(' ')
  // This runs even when nothing is left behind, in which case no new message follows.
  takeBackNews(store, schoolId)
  if (left.length)
    notify(store, holdersOf(store, schoolId, ['admin']), {
      ...{ schoolId, text, opens: { page: 'classes' } },
      about: { cache: Schools.cache, id: schoolId },
    })
}

/**
 * The school named by the caller is ignored: the list is drawn up for the school of the context.
 */
export const methods: Handlers = {
  leftBehind: only(['admin'])(({ store, school }, _school, year) => leftBehind(store, school()._id, year)),
}
