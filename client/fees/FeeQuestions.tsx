/*
 * Finds out what has to be asked before a changed class is saved, and returns the answer to the
 * caller, which does the saving. askFees goes through the questions in a fixed order: first
 * whether students may owe two templates for the same months, then whether new prices are a real
 * change or the correction of a slip. The first question needs figures from the server, while the
 * second depends on comparing the change with the class as it stands.
 */
import type { Change } from '../../contract/change.ts'
import { type Classyear, className, leavesNoTrace, presentIn, type StObj } from '../../contract/classes/classyear.ts'
import type { Meant } from '../../contract/meant.ts'
import { formatAmount } from '../../contract/money.ts'
import { counted } from '../../contract/words.ts'
import { call } from '../core/service/connection.ts'
import { asking } from '../core/work/actions.ts'

/** The questions before a form changes what the students of a class owe. */

const isSame = (one: unknown, other: unknown) => JSON.stringify(one ?? []) === JSON.stringify(other ?? [])

/** A class's first templates and a stop's first charge replace nothing. */
function isRepriced({ set = {} }: Change<Classyear>, { feeTemplate = [], busStop = [], studentList = [] }: Classyear) {
  const chargeOf = (code: string | undefined) => set.busStop?.find(stop => stop.code === code)?.chrg
  const fareAt = (code: string) => busStop.find(stop => stop.code === code)?.chrg
  // A move from a stop at 500 to another at 500 costs the same and is passed over; from 500 to 600
  // it counts, and so does leaving a stop without a charge, as there is no fare to compare.
  const costsElse = (line: StObj) => {
    const [was, is] = [line.bstop, set.studentList?.find(each => each._id === line._id)?.bstop]
    return !!was && !!is && was !== is && !leavesNoTrace(line) && !(fareAt(was) && fareAt(was) === fareAt(is))
  }
  // Codes are compared as JSON text, so the same templates in another order count as changed.
  return (
    (!!set.feeTemplate && feeTemplate.length > 0 && !isSame(set.feeTemplate, feeTemplate)) ||
    (!!set.busStop && busStop.some(({ code, chrg }) => chrg && chargeOf(code) && chargeOf(code) !== chrg)) ||
    studentList.some(costsElse)
  )
}

async function mayChargeTwice(codes: string[], aClass: Classyear) {
  // An empty list means that nobody would owe more, so the answer is yes without a question.
  const dearer = await call('feesDearer', aClass._id, codes)
  if (!dearer.length) return true
  const text = (
    <>
      {codes.join(' and ')} charge the same months. Whoever has no “Sub/Fee Group” of the two owes both:
      <ul class="mt-2 list-disc pl-5">
        {dearer.map(({ students, now, next }) => (
          <li key={students[0]}>
            {students.length > 3 ? counted(students.length, 'student') : students.join(', ')}: {formatAmount(next)} in
            place of {formatAmount(now)}
          </li>
        ))}
      </ul>
    </>
  )
  return !!(await asking.sure(text, 'Yes, charge both', 'Two fees for the same months')())
}

/** Answers "unasked" where nothing hangs on it, and nothing where the change isn't to be made. */
export async function askFees(change: Change<Classyear>, aClass: Classyear): Promise<Meant | 'unasked' | undefined> {
  const codes = change.set?.feeTemplate
  if (!presentIn(aClass).length) return 'unasked'
  // A refusal ends it here, before the question about prices can come up.
  if (codes && !isSame(codes, aClass.feeTemplate) && !(await mayChargeTwice(codes, aClass))) return undefined
  if (!isRepriced(change, aClass)) return 'unasked'
  return asking.meant(`The fees of ${className(aClass)}`, {
    change: 'They change from now on. Periods that are over keep what they cost.',
    slip: 'They were entered wrongly. What is over changes as well.',
  })()
}
