import type { Change } from '../../contract/change.ts'
import { type Classyear, className, leavesNoTrace, presentIn, type StObj } from '../../contract/classes/classyear.ts'
import { dayOf, today } from '../../contract/days.ts'
import { type FeeTemplate, feeChosen } from '../../contract/fees/records.ts'
import { type Meant, meanings } from '../../contract/meant.ts'
import { asking } from '../core/work/actions.ts'

/** What has begun stays as it was charged, unless somebody says that it was wrong: the questions before a form changes a price. */

const isSame = (one: unknown, other: unknown) => JSON.stringify(one) === JSON.stringify(other)

/** A class's first templates and a stop's first charge replace nothing. */
function isRepriced({ set = {} }: Change<Classyear>, aClass: Classyear) {
  const { feeTemplate = [], busStop = [], studentList = [] } = aClass
  const chargeOf = (code: string | undefined) => set.busStop?.find(stop => stop.code === code)?.chrg
  const costsElse = (line: StObj) => {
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

/** The same for the items of a template. */
export async function askPrices(change: Change<FeeTemplate>, { code, feeObj }: FeeTemplate) {
  const isKept = (item: FeeTemplate['feeObj'][number]) => change.set?.feeObj?.some(each => isSame(each, item))
  const changed = change.set?.feeObj && feeObj.some(item => dayOf(item.paySt) <= today() && !isKept(item))
  return changed ? asking.meant(`The fees of ${code}`, meanings.fees)() : 'unasked'
}
