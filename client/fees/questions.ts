import type { Change } from '../../contract/change.ts'
import type { Classyear, RollLine } from '../../contract/classes/classyear.ts'
import { className } from '../../contract/classes/names.ts'
import { leavesNoTrace, presentIn } from '../../contract/classes/stays.ts'
import { feeChosen } from '../../contract/fees/records.ts'
import { type Meant, meanings } from '../../contract/meant.ts'
import { asking } from '../core/work/actions.ts'

/** What has begun stays as it was charged, unless somebody says that it was wrong: the question before a form of a class changes a price. */

const isSame = (one: unknown, other: unknown) => JSON.stringify(one) === JSON.stringify(other)

/** A class's first templates and a stop's first charge replace nothing. */
function isRepriced({ set = {} }: Change<Classyear>, aClass: Classyear) {
  const { feeTemplate = [], busStop = [], studentList = [] } = aClass
  const chargeOf = (code: string | undefined) => set.busStop?.find(stop => stop.code === code)?.chrg
  const costsElse = (line: RollLine) => {
    const now = set.studentList?.find(each => each._id === line._id)
    const isOther = !!now && feeChosen(aClass, now) !== feeChosen(aClass, line)
    return !!now && !leavesNoTrace(line) && (isOther || (!!line.bstop && now.bstop !== line.bstop))
  }
  return (
    (!!set.feeTemplate && feeTemplate.length > 0 && !isSame(set.feeTemplate, feeTemplate)) ||
    (!!set.busStop && busStop.some(({ code, chrg }) => chrg && chargeOf(code) && chargeOf(code) !== chrg)) ||
    studentList.some(costsElse)
  )
}

/** Answers "unasked" where nothing hangs on it, and nothing where the change isn't to be made. */
export async function askFees(change: Change<Classyear>, aClass: Classyear): Promise<Meant | 'unasked' | undefined> {
  if (!presentIn(aClass).length || !isRepriced(change, aClass)) return 'unasked'
  return asking.meant(`The fees of ${className(aClass)}`, meanings.fees)()
}
