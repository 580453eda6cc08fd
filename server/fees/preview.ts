/*
 * Finds out, before a class gets other fee templates, which students would owe more because two
 * templates charge the same months. The new templates are put into the store within an attempt,
 * the fees are worked out again, and a thrown error undoes it all. Managers get the result as rows
 * to decide on, while assertNotDearer turns the same result into a refusal.
 */
import { type Classyear, className, presentIn } from '../../contract/classes/classyear.ts'
import { Classes } from '../../contract/classes/kinds.ts'
import { FeeTemplates } from '../../contract/fees/kinds.ts'
import type { Owing } from '../../contract/fees/schedule.ts'
import { chargeSameMonths, itemsIn } from '../../contract/fees/schedule.ts'
import { total } from '../../contract/money.ts'
import { studentCalled } from '../../contract/people/names.ts'
import { groupBy, sum } from '../../contract/sums.ts'
import { counted } from '../../contract/words.ts'
import type { Records } from '../core/records/records.ts'
import { type Handlers, managers, Refused, wrong } from '../core/rights/access.ts'
import { keepTerms } from './past.ts'
import { isNamed } from './prices.ts'
import { feesOf } from './recalculation.ts'

/** Tuition beside a laboratory fee adds up, and so do the fees of boarders and day scholars: only the office knows which it means. */
function chargesTwice(store: Records, { schoolID, year = '' }: Classyear, codes: string[]) {
  const templates = store.find(FeeTemplates, { schoolID }).filter(template => isNamed(template, codes))
  const lists = templates.map(template => itemsIn(template, year))
  // Each pair is compared once: of three templates, the first with the second and third, then the
  // second with the third.
  return lists.some((items, at) => lists.slice(at + 1).some(others => chargeSameMonths(items, others)))
}

/**
 * What students would owe more for the year if the class charged by these templates, where two of them ask for the same months.
 * The change is made, looked at and undone.
 */
function dearerBy(store: Records, aClass: Classyear, feeTemplate: string[]): Owing[] {
  const { schoolID = '', year = '' } = aClass
  const isNew = (code: string) => !aClass.feeTemplate?.includes(code)
  // Taking templates away or reordering them needs no look, and neither do templates whose months
  // don't meet. This spares working out the fees twice.
  if (!feeTemplate.some(isNew) || !chargesTwice(store, aClass, feeTemplate)) return []
  const students = presentIn(aClass)
  // Called before and during the trial; feesOf runs anew each time, so that it reads the store as
  // it then stands.
  const owed = () => {
    const { chargesOf } = feesOf(store, schoolID, year)
    return students.map(({ studentID = '' }) => total(chargesOf(studentID), item => item.payIn))
  }
  // The error is made beforehand so that the catch can tell this very object from a real failure,
  // which is thrown on.
  const [now, onlyLooked] = [owed(), new Refused('This was only to look.')]
  let next = now
  try {
    store.attempt(() => {
      const other = { ...aClass, feeTemplate }
      store.withoutRules.put(Classes, other)
      // The old templates have to be noted as past before the fees are worked out again.
      keepTerms(store.withoutRules, other, aClass)
      next = owed()
      // Throwing is what undoes the trial. The sums survive because next is declared outside.
      throw onlyLooked
    })
  } catch (error) {
    if (error !== onlyLooked) throw error
  }
  // Both lists follow the order of students, so the same position means the same student.
  const rows = students.map((student, at) => ({ student: studentCalled(student), now: now[at]!, next: next[at]! }))
  // Students with the same two sums share a row: two who go from 1000 to 1500 stand together, one
  // who goes to 1800 apart.
  const dearer = groupBy(
    rows.filter(row => row.next > row.now),
    row => `${row.now} ${row.next}`,
  )
  return [...dearer.values()].map(([first, ...others]) => ({
    now: first!.now,
    next: first!.next,
    students: [first!, ...others].map(row => row.student),
  }))
}

/** A sheet can't ask. */
export function assertNotDearer(store: Records, aClass: Classyear, codes: string[]) {
  // Students are counted, not rows: groups of three and two make 5.
  const count = sum(dearerBy(store, aClass, codes), each => each.students.length)
  if (count)
    throw wrong(
      `${codes.join(' and ')} charge the same months, so ${counted(count, 'student')} of ${className(aClass)} would owe both. If that is meant, change the templates on the page of the class.`,
    )
}

export const methods: Handlers = {
  feesDearer: managers(({ store, classOf }, classId, codes) => dearerBy(store, classOf(classId), codes)),
}
