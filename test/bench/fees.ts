/*
 * Times a change of price in two rounds over one connection: first the outlook alone, then the
 * same write again with the mark of that outlook. The second round needs the first, so they cannot
 * change places. Meanwhile a teacher in another process keeps asking, and tells the longest wait
 * at the end.
 */
import type { Outlook } from '../../contract/outlook.ts'
import { connectTo } from '../client.ts'
import type { School } from '../server.ts'
import { doneAsSeen, shownFirst, timed, waitingTeacher } from './measure.ts'

/** The office reads what another price does to half of the school, and stores it. Then it works out all accounts anew. */
export async function newPrices(school: School) {
  const principal = await connectTo(school, 'principal')
  await principal.subscribe('feetemplate')
  const template = principal.documents.get('feetemplate GRN-JUNIOR') as { feeObj: { payIn: number }[] }
  // A payIn of 500 becomes 600. The whole list is sent, with the other fields of each item kept.
  const feeObj = template.feeObj.map(item => ({ ...item, payIn: item.payIn + 100 }))
  const write = ['write', 'feetemplate', { update: 'GRN-JUNIOR', change: { set: { feeObj } } }]
  const longestWait = await waitingTeacher(school.address)

  let outlook: Outlook
  const shown = await timed(async () => {
    outlook = await shownFirst(principal, ...write)
  })
  const stored = await timed(() => doneAsSeen(principal, outlook, ...write))
  const recalculation = ['call', 'createFeeList', ['GRN', '']]
  // One figure for both rounds here: the outlook and the work itself.
  const all = await timed(async () =>
    doneAsSeen(principal, await shownFirst(principal, ...recalculation), ...recalculation),
  )
  const wait = await longestWait()
  principal.close()
  return { accounts: outlook!.owes.length, shown, stored, all, longestWait: wait }
}
