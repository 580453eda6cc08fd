import { management } from '../../contract/access.ts'
import { Classes } from '../../contract/classes/kinds.ts'
import { dayOf, today } from '../../contract/days.ts'
import { payTypes } from '../../contract/fees/account.ts'
import { StudentFees } from '../../contract/fees/kinds.ts'
import type { StudentFee } from '../../contract/fees/records.ts'
import { feeOffice, tailors } from '../../contract/fees/roles.ts'
import { total } from '../../contract/money.ts'
import { Students } from '../../contract/people/kinds.ts'
import { Schools } from '../../contract/setup/kinds.ts'
import type { School } from '../../contract/setup/school.ts'
import { classCard, onRoll } from '../classes/cards.ts'
import type { Records } from '../core/records/records.ts'
import { type Context, Refused, signedIn } from '../core/rights/access.ts'
import { familyFinds } from '../core/rights/features.ts'
import { rule } from '../core/rights/rules.ts'
import { type Publishers, records } from '../core/wire/live.ts'

/** The office, and the family where the school shows fees to it. */
export const opensFees = (context: Context, studentKey: string) =>
  context.is(feeOffice) || familyFinds(context, 'fees', studentKey)

/**
 * Of a class that is hidden from families, they don't read here either that their child is to be in it. Once it has begun they
 * know it, and owe for it however it is hidden later.
 */
export function shownToFamily(store: Records, { feePay = [] }: StudentFee) {
  const begun = new Set(feePay.filter(item => dayOf(item.paySt) <= today()).map(item => item.classId))
  return feePay.filter(item => begun.has(item.classId) || !store.get(Classes, item.classId)?.hideClass)
}

/** The items as the asker sees them. */
export const shownTo = ({ is, everything }: Context, account: StudentFee) =>
  is(feeOffice) ? (account.feePay ?? []) : shownToFamily(everything, account)

const isHidden = (store: Records, account: StudentFee) =>
  !!account.feePay?.length && !account.feePaid?.length && !shownToFamily(store, account).length

const named = [...classCard, 'classDescription'] as const

/** The gateway through which a school takes payments. Without its key it takes none. */
export const gatewayOf = ({ pcloudkey, pcloudsecret }: School) => (pcloudkey ? pcloudsecret : undefined)

export const rules = [
  rule(StudentFees, {
    read: [
      { who: feeOffice },
      {
        who: 'signedIn',
        if: (context, account) =>
          familyFinds(context, 'fees', account.studentKey) && !isHidden(context.everything, account),
        fields: ['studentID', 'studentKey', 'studentName', 'year', 'paidNet', 'feePaid', 'lastUpdPay', 'lastUpdPaid'],
        partly({ everything }, account) {
          const feePay = shownToFamily(everything, account)
          return { feePay, payNet: total(feePay, item => item.payIn) }
        },
      },
    ],
  }),

  // Who pays has to know the gateway and the pay types, but not the accounts that the money goes to.
  rule(Schools, {
    read: [
      {
        who: ['parent', 'student'],
        if: ({ is }) => !is(management),
        fields: [],
        partly: (_, school) => ({ pcloudsecret: gatewayOf(school), pcloudadd: payTypes(school.pcloudadd).join() }),
      },
    ],
  }),

  rule(Students, {
    read: [
      { who: ['finance', 'tailor', 'inventory'], fields: ['studentID', 'studentName', 'admissionNo', 'currClasses'] },
      { who: ['finance', 'tailor'], fields: ['otherID'] },
    ],
  }),

  rule(Classes, {
    read: [
      { who: feeOffice, fields: named },
      { who: tailors, fields: [...named, ...onRoll] },
    ],
  }),
]

export const publications: Publishers = {
  feedetails: signedIn((context, studentKey) => {
    if (!opensFees(context, studentKey)) throw new Refused()
    return [records(StudentFees, { studentKey })]
  }),
}
