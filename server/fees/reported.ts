import { OfficeRequests } from '../../contract/accounts/kinds.ts'
import type { OfficeRequest } from '../../contract/accounts/workflow.ts'
import { amountOf, isOpen, paidOn, sameItem } from '../../contract/fees/account.ts'
import { StudentFees } from '../../contract/fees/kinds.ts'
import type { FeeItem, PaidLine, StudentFee } from '../../contract/fees/records.ts'
import { feeOffice } from '../../contract/fees/roles.ts'
import { formatAmount, total } from '../../contract/money.ts'
import { select } from '../../contract/query.ts'
import { complete, withAnswer } from '../accounts/requests.ts'
import { notify, rolesIn } from '../core/outgoing/notify.ts'
import type { Records } from '../core/records/records.ts'
import { type Context, type Handlers, only, Refused, signedIn, wrong } from '../core/rights/access.ts'
import { rule } from '../core/rights/rules.ts'
import type { Acting } from '../core/rights/writer.ts'
import { type Publishers, records } from '../core/wire/live.ts'
import { opensFees } from './rules.ts'

/** Payments that families have made elsewhere, and report. */

/** The administrators have the request itself. Whoever keeps the accounts sees the money come, and books it at the desk. */
export function tellDesk(store: Records, account: StudentFee, { creationBy, rdesc }: OfficeRequest, paid: FeeItem[]) {
  const keepers = rolesIn(store, account.schoolID, ['finance']).flatMap(role => (role.admin ? [] : role.userId))
  notify(store, keepers, {
    student: { ...account, _id: account.studentKey },
    text: child =>
      `${creationBy} reports a payment of ${formatAmount(amountOf(paid))} for ${child}: ${rdesc}. It can be booked under "Manage Fee".`,
    opens: { page: 'feeDesk' },
  })
}

const waiting = { wrkType: 'Fee', rst: { $ne: 'Completed' } } as const

/** How much of an item a family has paid as it says, and nobody has looked into that. */
export function reportedIn(store: Records, schoolID: string) {
  const items = store
    .find(OfficeRequests, { schoolID, ...waiting })
    .flatMap(({ wrkOj = {} }) => (wrkOj.paylist ?? []).map(item => ({ item, account: wrkOj.studentFeeKey })))
  return ({ _id }: StudentFee, item: FeeItem) =>
    total(items, each => (each.account === _id && sameItem(each.item, item) ? each.item.amtToPay : 0))
}

export const methods: Handlers = {
  // The other parent would pay it once more.
  feesReported: signedIn(context => {
    const requests = { schoolID: context.school()._id, ...waiting }
    return context.store.find(OfficeRequests, requests, { sort: { creationDate: 1 } }).flatMap(request => {
      const { _id, creationBy: by = '', creationDate: at, rdesc: text = '', wrkOj = {} } = request
      const account = context.store.get(StudentFees, wrkOj.studentFeeKey)
      if (!account || !opensFees(context, account.studentKey)) return []
      const { studentKey, studentName, year } = account
      return { _id, studentKey, studentName, year, amount: amountOf(wrkOj.paylist ?? []), by, at: at!, text }
    })
  }),

  feesNotReceived: only(feeOffice)((context, id, answer) => {
    const report = context.store.need(OfficeRequests, id)
    if (report.wrkType !== 'Fee') throw new Refused()
    if (!answer.trim()) throw wrong('You need to write something!')
    assertWaiting(report)
    complete(context, report, answer, { notReceived: answer.trim() })
  }),
}

/** Whoever has the list open sees at once what a colleague has booked. */
export const rules = [
  rule(OfficeRequests, {
    read: [
      {
        who: 'signedIn',
        if: (context, { wrkType, wrkOj }) => wrkType === 'Fee' && opensFees(context, wrkOj?.studentKey ?? ''),
        fields: ['wrkType', 'rst'],
      },
    ],
  }),
]

export const publications: Publishers = {
  feesReported: signedIn(() => [records(OfficeRequests, waiting, { fields: ['wrkType', 'rst'] })]),
}

/** Closed items: what was only let off may have been paid, too. */
const isPaidIn =
  ({ feePay }: StudentFee) =>
  (reported: FeeItem) =>
    !!feePay?.some(item => sameItem(item, reported) && !isOpen(item))

/** What has been paid can't be booked once more. */
export function endReports({ asker, everything: store }: Context, account: StudentFee, before: StudentFee) {
  const { _id, schoolID } = account
  for (const request of store.find(OfficeRequests, { schoolID, ...waiting, 'wrkOj.studentFeeKey': _id }))
    if (asker.userId && request.wrkOj?.paylist?.every(isPaidIn(account)))
      complete({ asker, store }, request, 'These fees have been paid.')
  endMissing(store, account, before.feePaid)
}

const missing = { wrkType: 'Fee', rst: 'Completed', 'wrkOj.notReceived': { $exists: true } } as const

/**
 * What wasn't received, or was deleted to correct it, has come once money is booked for each of its items, unless that was another
 * report's. The report goes with that payment then. Nobody knows whose a part was where another one of the same waits or is missing.
 */
function endMissing(store: Records, account: StudentFee, earlier: PaidLine[] | undefined) {
  const { _id, schoolID, feePaid } = account
  const isPaid = isPaidIn(account)
  const isBooked = (item: FeeItem) => paidOn(item, feePaid) > paidOn(item, earlier)
  // Read before any of them goes with the payment: what is paid in full has come for each that is missing.
  const reports = store.find(OfficeRequests, { schoolID, 'wrkOj.studentFeeKey': _id })
  for (const request of select(reports, missing)) {
    const { paylist = [] } = request.wrkOj!
    if (!paylist.some(isBooked) || !paylist.every(item => isBooked(item) || isPaid(item))) continue
    const pref = feePaid?.findLast(line => line.cref && paylist.some(item => sameItem(item, line)))?.cref
    const others = paylist.every(isPaid) ? [] : [waiting, { ...missing, _id: { $ne: request._id } }]
    const isOfSame = ({ wrkOj }: OfficeRequest) =>
      wrkOj?.paylist?.some(item => paylist.some(own => sameItem(own, item)))
    if (select(reports, { $or: [{ 'wrkOj.pref': pref }, ...others] }).some(isOfSame)) continue
    const rcom = withAnswer(request, 'A payment for these fees has been booked since.')
    store.update(OfficeRequests, request._id, { set: { rcom, 'wrkOj.pref': pref }, unset: ['wrkOj.notReceived'] })
  }
}

export function assertWaiting({ rst }: Pick<OfficeRequest, 'rst'>) {
  if (rst === 'Completed') throw wrong('This request has been answered meanwhile. Please read the answer first.')
}

/** The amount may be another than the family had said, or only a part: the office has looked at both. */
export function answerReport(acting: Acting, report: OfficeRequest, pref: string, at?: Date) {
  assertWaiting(report)
  acting.store.update(OfficeRequests, report._id, { set: { 'wrkOj.pref': pref } })
  complete(acting, report, 'The payment has been booked.', { at })
}
