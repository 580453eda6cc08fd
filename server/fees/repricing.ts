import type { Classyear } from '../../contract/classes/classyear.ts'
import { Classes } from '../../contract/classes/kinds.ts'
import { today } from '../../contract/days.ts'
import { isAdded } from '../../contract/fees/account.ts'
import { Repricings, StudentFees } from '../../contract/fees/kinds.ts'
import type { FormerTerms, Repricing } from '../../contract/fees/records.ts'
import { feeOffice } from '../../contract/fees/roles.ts'
import { Students } from '../../contract/people/kinds.ts'
import type { Student } from '../../contract/people/student.ts'
import { transportOffice } from '../../contract/transport/roles.ts'
import type { Records } from '../core/records/records.ts'
import type { Store } from '../core/records/store.ts'
import { reckoned } from './accounts.ts'
import { countedBefore } from './beside.ts'
import { Charges, type Terms, termsIn } from './charges.ts'
import { assertMayCorrect } from './guards.ts'
import { accountOf, enteredBy } from './ledger.ts'
import { seriesOf } from './places.ts'

/**
 * The accounts of a few students follow a change of prices at once. Where it concerns a whole school, everybody else would
 * wait for that: then it is noted who has yet to follow, and some of them do at a time, also after a stop of the server.
 */
const atOnce = 200

/** Who answers for prices. A teacher's change is checked against each account first, so it can't wait. */
export const priceOffices = [...feeOffice, ...transportOffice]

type Change = Omit<Repricing, '_id' | 'type'>

/** What begins after a last day that is noted is asked of nobody, and asked again where the student stays. */
export function lastDayChanged(store: Records, { _id, schoolID }: Student) {
  const years = new Set(store.find(Classes, { 'studentList._id': _id }).flatMap(({ year }) => year ?? []))
  const former = { classes: [], templates: [], wrong: [] }
  reprice(store, { schoolID, day: today(), years: [...years], students: [_id], former })
}

export function reprice(store: Records, change: Change) {
  const { by } = store
  const isOffice = !by || by.is(priceOffices)
  const decided = { ...change, ...(isOffice && by?.connection.countsBefore && { countedBy: enteredBy(by) }) }
  if (change.students.length <= atOnce || !isOffice) return follow(store, decided)
  store.put(Repricings, decided)
  store.afterwards(finish)
}

/** What is asked in each year, and was before. */
export function termsOf(store: Records, { schoolID, day, years, students, former, countedBy }: Change) {
  const ids = new Set<string | undefined>(students)
  const isWrong = ({ _id }: { _id: string }) => !!former?.wrong.includes(_id)
  const chargesBy = (terms: Terms) => new Charges(terms, id => ids.has(id))
  return years.map(year => {
    const terms = termsIn(store, schoolID, year)
    if (!former) return { year, charges: chargesBy(terms), countedBy }
    const before = termsBefore(terms, former, year)
    const isOpen = openedIn(store, schoolID, year, [...terms.classes, ...before.classes])
    const opened = (terms: Terms) => chargesBy({ ...terms, classes: terms.classes.filter(isOpen) })
    return { year, charges: opened(terms), former: { charges: opened(before), isWrong, day }, countedBy }
  })
}

/** Whether the office has opened the fees of a class, by working them out. Once it has for a main class, that is all. */
function openedIn(store: Records, schoolID: string, year: string, classes: readonly Classyear[]) {
  const charged = new Set(
    store
      .find(StudentFees, { schoolID, year })
      .flatMap(({ feePay = [] }) => feePay.flatMap(item => (isAdded(item) ? [] : item.classId))),
  )
  const opened = new Set(classes.flatMap(aClass => (charged.has(aClass._id) ? seriesOf(aClass) : [])))
  return (aClass: Classyear) => opened.has('Main') || opened.has(seriesOf(aClass))
}

/** The accounts of each of the students, as they are and as they will be. */
export function* accountsBy(store: Records, terms: ReturnType<typeof termsOf>, students: readonly string[]) {
  for (const student of students.flatMap(id => store.get(Students, id) ?? []))
    for (const { year, charges, former, countedBy } of terms) {
      const account = accountOf(store, student, year)
      const next = reckoned(account, charges, former)
      yield [account, countedBy ? countedBefore(charges, account, next, countedBy) : next, charges] as const
    }
}

function termsBefore({ classes, templates, rates, awayFrom }: Terms, former: FormerTerms, year: string): Terms {
  const changed = new Map(former.classes.map(({ _id, before }) => [_id, before]))
  const unchanged = classes.filter(aClass => !changed.has(aClass._id))
  return {
    classes: [...unchanged, ...changed.values()].filter(aClass => aClass?.year === year) as Terms['classes'],
    templates: templates.map(template => former.templates.find(({ _id }) => _id === template._id) ?? template),
    rates: former.rates ? new Map(former.rates) : rates,
    awayFrom,
  }
}

function follow(store: Records, change: Change) {
  for (const [account, next] of accountsBy(store, termsOf(store, change), change.students)) {
    if (next === account) continue
    if (change.former) assertMayCorrect(store.by, account, next)
    store.put(StudentFees, next)
  }
}

/** Others have their turn after each portion. */
async function finish(store: Store) {
  while (store.first(Repricings, {})) await store.change(() => followNext(store))
}

function followNext(store: Records) {
  const repricing = store.first(Repricings, {})
  if (!repricing) return
  const [some, rest] = [repricing.students.slice(0, atOnce), repricing.students.slice(atOnce)]
  follow(store, { ...repricing, students: some })
  if (rest.length) store.put(Repricings, { ...repricing, students: rest })
  else store.remove(Repricings, repricing._id)
}

export const start = (store: Store) => void finish(store).catch(console.error)
