import { StudentFees } from '../../contract/fees/kinds.ts'
import type { StudentFee } from '../../contract/fees/records.ts'
import { minus } from '../../contract/money.ts'
import { isFrom } from '../../contract/sources.ts'
import type { Owes } from '../core/wire/outlook.ts'

/** Whom a change charges more or less, whatever has been paid. */
export const owes: Owes = changed =>
  changed.flatMap(({ cache, id, before, after }) => {
    const record = after ?? before
    if (cache !== StudentFees.cache || !record || !isFrom(StudentFees, record)) return []
    const { studentName = '', year } = record as StudentFee
    const more = minus((after as StudentFee | undefined)?.payNet ?? 0, (before as StudentFee | undefined)?.payNet ?? 0)
    return more ? [{ account: id, name: studentName, year, more }] : []
  })
