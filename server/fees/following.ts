import { isDeepStrictEqual } from 'node:util'
import type { Classyear } from '../../contract/classes/classyear.ts'
import { Classes } from '../../contract/classes/kinds.ts'
import { isAdded, sameItem } from '../../contract/fees/account.ts'
import { StudentFees } from '../../contract/fees/kinds.ts'
import type { StudentFee } from '../../contract/fees/records.ts'
import { Students } from '../../contract/people/kinds.ts'
import type { Student } from '../../contract/people/student.ts'
import { groupBy } from '../../contract/sums.ts'
import type { Records } from '../core/records/records.ts'
import { accountOf, type Item } from './ledger.ts'
import { feesFor, recalculated, yearsOf } from './recalculation.ts'

/**
 * An account follows its student's places: who joins, moves, leaves or gets on at another stop is charged accordingly in the
 * same change. Whatever else would cost something different by now waits until the office recalculates.
 */

/** The classes that have changed, by their ids, as they were before; nothing for a new one. */
export type Former = ReadonlyMap<string, Classyear | undefined>

export function followPlaces(store: Records, former: Former, studentKeys: Iterable<string>) {
  const years = yearsOf([...former].flatMap(([id, before]) => [before ?? {}, store.get(Classes, id) ?? {}]))
  const students = [...studentKeys].flatMap(id => store.get(Students, id) ?? [])
  for (const [schoolID, own] of groupBy(students, student => student.schoolID))
    for (const year of years) if (store.first(StudentFees, { schoolID, year })) followIn(store, year, former, own)
}

function followIn(store: Records, year: string, former: Former, students: readonly Student[]) {
  const { schoolID } = students[0]!
  const classes = store.find(Classes, { schoolID, year })
  const fees = feesFor(students, store, schoolID, year, classes)
  const feesBefore = feesFor(students, store, schoolID, year, withFormerPlaces(classes, former, year))
  const isOpened = openedIn(store.find(StudentFees, { schoolID, year }), fees.series)
  for (const student of students.filter(fees.isBilled)) {
    const account = accountOf(store, student, year)
    const charged = account.feePay?.filter(item => !isAdded(item)) ?? []
    const owed = fees.chargesOf(student.studentID)
    // Nothing waits for who has never been charged.
    const owedBefore = charged.length ? feesBefore.chargesOf(student.studentID) : []
    const added = without(owed, owedBefore).filter(isOpened)
    const changed = [...added, ...without(owedBefore, owed)]
    if (!changed.length) continue
    const rest = charged.filter(item => !changed.some(each => sameItem(each, item)))
    store.put(StudentFees, recalculated(account, [...rest, ...added], fees.series))
  }
}

const without = (items: readonly Item[], others: readonly Item[]) =>
  items.filter(item => !others.some(other => isDeepStrictEqual(other, item)))

/** The classes with the places that they had, on the terms of now. */
const withFormerPlaces = (classes: readonly Classyear[], former: Former, year: string) => [
  ...classes.filter(aClass => !former.has(aClass._id)),
  ...[...former.values()].flatMap(before => {
    if (before?.year !== year) return []
    const { studentList, closedOn } = before
    return { ...(classes.find(aClass => aClass._id === before._id) ?? before), studentList, closedOn }
  }),
]

/** The office opens the fees of a year by working them out. Until then nobody owes tuition, nor anything of this kind. */
function openedIn(accounts: readonly StudentFee[], series: ReadonlyMap<string, string>) {
  const opened = new Set<string | undefined>()
  for (const { feePay = [] } of accounts) {
    for (const item of feePay) if (!isAdded(item)) opened.add(series.get(item.classId))
    // Most schools say so in their first account.
    if (opened.has('Main')) break
  }
  return (item: Item) => opened.has('Main') || opened.has(item.series)
}
