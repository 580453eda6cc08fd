import { sumsOf } from '../../contract/fees/account.ts'
import { StudentFees } from '../../contract/fees/kinds.ts'
import type { StudentFee } from '../../contract/fees/records.ts'
import { feeOffice } from '../../contract/fees/roles.ts'
import { minus } from '../../contract/money.ts'
import { transportOffice } from '../../contract/transport/roles.ts'
import type { Owes } from '../core/wire/outlook.ts'

const openIn = (account: StudentFee | undefined) => sumsOf(account ?? {}).outstanding

/** Who answers for prices reads what a change of them does. A teacher who moves a child doesn't learn what its family owes. */
const offices = [...feeOffice, ...transportOffice]

/** By how much more each account is open after a change; less than 0 where the family owes less. */
export const owes: Owes = ({ is }, changed) =>
  (is(offices) ? changed : []).flatMap(({ cache, id, before, after }) => {
    if (cache !== StudentFees.cache) return []
    const [was, is] = [before, after] as (StudentFee | undefined)[]
    const { studentName = '', year } = (is ?? was)!
    const more = minus(openIn(is), openIn(was))
    return more ? [{ account: id, name: studentName, year, more }] : []
  })
