import { OfficeRequests } from '../../contract/accounts/kinds.ts'
import type { OfficeRequest } from '../../contract/accounts/workflow.ts'
import { amountOf, sameItem } from '../../contract/fees/account.ts'
import type { SchemaPay, StudentFee } from '../../contract/fees/records.ts'
import { formatAmount } from '../../contract/money.ts'
import { studentCalled } from '../../contract/people/names.ts'
import { markupOf, paragraph, richText } from '../core/outgoing/markup.ts'
import { notify, rolesIn } from '../core/outgoing/notify.ts'
import type { Records } from '../core/records/records.ts'
import { type Acting, writerOf } from '../core/rights/writer.ts'

/** Payments that families have made elsewhere, and report. */

/** The administrators have the request itself. Whoever keeps the accounts sees the money come, and books it at the desk. */
export function tellDesk(store: Records, account: StudentFee, { creationBy, rdesc }: OfficeRequest, paid: SchemaPay[]) {
  const { schoolID: schoolId } = account
  const keepers = rolesIn(store, schoolId, ['finance']).filter(role => !role.admin)
  notify(
    store,
    keepers.map(role => role.userId),
    {
      schoolId,
      text: `${creationBy} reports a payment of ${formatAmount(amountOf(paid))} for ${studentCalled(account)}: ${rdesc}. It can be booked under "Manage Fee".`,
    },
  )
}

/** Those of just these amounts that still wait. Both parents may have sent one. */
export function reportsOf(store: Records, { _id, schoolID }: StudentFee, paid: readonly SchemaPay[]) {
  const isPaid = (item: SchemaPay) => paid.some(each => sameItem(each, item) && each.amtToPay === item.amtToPay)
  return store
    .find(OfficeRequests, { schoolID, wrkType: 'Fee', rst: { $ne: 'Completed' }, 'wrkOj.studentFeeKey': _id })
    .filter(({ wrkOj: { paylist = [] } = {} }) => paylist.length === paid.length && paylist.every(isPaid))
}

/** What the office had asked about it before stays. */
export function answerReport(acting: Acting, { _id, rcom }: OfficeRequest, at = new Date()) {
  const { user, name } = writerOf(acting)
  const answer = markupOf([richText(rcom), paragraph('The payment has been booked.')])
  acting.store.update(OfficeRequests, _id, {
    set: { rst: 'Completed', rcom: answer, rid: user._id, rby: name, rdt: at },
  })
}
