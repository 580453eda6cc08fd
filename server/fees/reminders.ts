/*
 * Works out who still owes for one of two fee notes and, in a real run, tells the families through
 * notices in the application, mails and text messages. A dummy run takes the same path to the same
 * table, but sends and stores nothing. Each notice keeps the account and the items it asks for, so
 * that the rule on `StudentFees` can shorten or withdraw it when less is owed. For that, its text
 * has to end with one line per item, both when it is first written and when it is shortened.
 */
import { type Day, dayOf, formatDay, isWithin, today } from '../../contract/days.ts'
import { type ItemKey, isOpen, sumsOf } from '../../contract/fees/account.ts'
import { StudentFees } from '../../contract/fees/kinds.ts'
import type { FeeItem, StudentFee } from '../../contract/fees/records.ts'
import { classesMissing } from '../../contract/fees/reminders.ts'
import { feeOffice } from '../../contract/fees/roles.ts'
import { Notices } from '../../contract/messages/kinds.ts'
import { formatAmount, minus, total } from '../../contract/money.ts'
import { Students } from '../../contract/people/kinds.ts'
import { Schools } from '../../contract/setup/kinds.ts'
import { counted } from '../../contract/words.ts'
import { tellFamily } from '../core/outgoing/finding.ts'
import { heading, markupOf, paragraph, table, unbroken } from '../core/outgoing/markup.ts'
import { familyOf } from '../core/outgoing/notify.ts'
import { send } from '../core/outgoing/outbox.ts'
import { waysTo } from '../core/outgoing/reach.ts'
import { sendShort } from '../core/outgoing/shortMessages.ts'
import { haveRead, newsOn } from '../core/outgoing/told.ts'
import type { Records } from '../core/records/records.ts'
import { type Handlers, only, wrong } from '../core/rights/access.ts'
import { rule } from '../core/rights/rules.ts'
import { endReports, reportedIn } from './reported.ts'
import { accountsOf, amounts, student } from './reports.ts'
import { shownToFamily } from './rules.ts'

/** Each note has its items, and the school's own words for it. */
const notes = {
  opt1: {
    title: 'Fee Window Open Note',
    concerns: (item: FeeItem, day: Day) => isWithin(day, item.validSt, item.validEn),
    words: 'masterFeePay',
    otherwise: 'The school fee can be paid now.',
  },
  opt2: {
    title: 'Note to Defaulters',
    // The last day for paying is still in time: with `validEn` on 10 June, an item is overdue from
    // 11 June.
    concerns: (item: FeeItem, day: Day) => dayOf(item.validEn) < day,
    words: 'masterFeeDef',
    otherwise: 'The school fee is overdue.',
  },
} as const

const line = ({ title, outstandingToPay, validEn }: FeeItem) =>
  `${title}: ${formatAmount(outstandingToPay)}, pay by ${formatDay(validEn)}`

/** By which a notice names an item. */
const partOf = ({ classId, paycd }: ItemKey) => `${classId} ${paycd}`

/** Only those are texted whom nothing else reaches. */
function contactsOf(store: Records, studentKey: string) {
  const { users, mails, mobiles } = waysTo(store, store.need(Students, studentKey))
  const texted = users[0] || mails[0] ? [] : mobiles
  // Stays empty where nothing reaches the family, and the run goes by that. With a user and a mail
  // address it gives `App, Mail`, and no mobile is texted.
  const ways = [users[0] && 'App', mails[0] && 'Mail', texted[0] && 'SMS'].filter(Boolean).join(', ')
  return { mails, mobiles: texted, ways }
}

/** A notice asks for what is still open of its items. */
function followPayment(store: Records, { _id: account, feePay = [] }: StudentFee) {
  for (const { _id, about, data } of newsOn(store, account)) {
    const parts = about?.parts ?? []
    const open = feePay.filter(item => isOpen(item) && parts.includes(partOf(item)))
    // Cuts the old item lines from the end, so the school's own words may take several lines. With
    // two parts, a text of four lines keeps its first two. Without parts nothing counts as open,
    // and the notice is removed below.
    const lead = data.post?.msg.split('\n').slice(0, -parts.length) ?? []
    if (!open.length) store.remove(Notices, _id)
    else
      store.update(Notices, _id, {
        set: { 'about.parts': open.map(partOf), 'data.post.msg': [...lead, ...open.map(line)].join('\n') },
      })
  }
}

export const rules = [
  rule(StudentFees, {
    follow(context, account, before) {
      // Goes on when less is outstanding than before. A new charge, or storing a reminder, leaves
      // the notices as they are.
      if (!account || !before || sumsOf(account).outstanding >= sumsOf(before).outstanding) return
      followPayment(context.everything, account)
      // Outstanding also falls when something is let off. Reports of payments are looked at once
      // money has come in.
      if (sumsOf(account).paid > sumsOf(before).paid) endReports(context, account, before)
    },
  }),
]

export const methods: Handlers = {
  feeNotifyRepRun: only(feeOffice)(({ store, school: ownSchool }, options) => {
    const problem = classesMissing(options)
    if (problem) throw wrong(problem)
    const school = options.schoolID ? store.need(Schools, options.schoolID) : ownSchool()
    const { optYear: year = school.currYear, sendToAll, optClass, runType } = options
    const note = notes[options.optTypenotify]
    const day = today()

    const reportedOn = reportedIn(store, school._id)
    let [reported, told] = [0, 0]
    const rows = accountsOf(store, school._id, year, sendToAll === 'opt2' ? optClass : undefined).flatMap(account => {
      const concerned = shownToFamily(store, account).filter(item => isOpen(item) && note.concerns(item, day))
      // What a family has reported is taken off, and the second check drops what is then settled:
      // of 500 outstanding with 200 reported, the note asks for 300.
      const items = concerned
        .map(item => ({ ...item, outstandingToPay: minus(item.outstandingToPay ?? 0, reportedOn(account, item)) }))
        .filter(isOpen)
      // Counts an account once, even if just a part was reported and a row remains for the rest.
      if (concerned.some(item => reportedOn(account, item))) reported++
      // The same day, note and amount mean that it was sent already. After a part payment the
      // amount differs, so another run on that day tells the family again.
      const reminder = `${day} ${options.optTypenotify} ${total(items, item => item.outstandingToPay)}`
      if (account.reminder === reminder) told++
      else if (items.length) return { ...account, items, reminder, ...contactsOf(store, account.studentKey) }
      return []
    })
    const reached = rows.filter(row => row.ways)

    if (runType === 'run2')
      for (const { _id: id, studentKey, studentName, items, reminder, mails, mobiles, ways } of rows) {
        // Without a contact the mark is left out, so that a later run on the same day still
        // includes the student.
        if (ways) store.update(StudentFees, id, { set: { reminder } })
        const words = (child: string) =>
          [school[note.words] || note.otherwise, `For ${child}:`, ...items.map(line)].join('\n')
        const body = words(studentName)
        // Whom nothing reaches may open the application one day, and is tried again until then.
        const but = haveRead(store, id, body)
        const parents = familyOf(store, studentKey, 'parent')
        // `parts` and the item lines of the text come from the same list, so their numbers match
        // for `followPayment`.
        const about = { cache: StudentFees.cache, id, parts: items.map(partOf) }
        // Hides the imported `student` inside this loop; the table below still spreads the
        // imported columns.
        const student = { _id: studentKey, schoolID: school._id, studentName }
        const notice = { student, text: words, opens: { page: 'fees' }, about, but } as const
        tellFamily(store, 'fees', notice, userId => parents.includes(userId))
        send(store, { by: 'mail', to: mails, subject: `${school.schoolName}: fee of ${studentName}`, body })
        sendShort(store, school._id, { by: 'sms', to: mobiles, body, template: 'payfee' })
      }

    const families = `the families of ${reached.length} of ${rows.length} students`
    return markupOf(
      heading(`${note.title} ${year}`),
      paragraph(
        runType === 'run2' ? `Sent to ${families}.` : `Dummy run: nothing was sent. It would reach ${families}.`,
      ),
      reported > 0 &&
        paragraph(
          `Left out is what ${counted(reported, 'family has', 'families have')} reported as paid. It can be booked, or refused, under “Manage Fee”.`,
        ),
      told > 0 && paragraph(`${counted(told, 'family has', 'families have')} had this note today already.`),
      table(rows, [
        ...student,
        ['Class', row => unbroken(row.cls)],
        ['Items', row => row.items.map(item => item.title).join(', ')],
        amounts('Amount', rows, row => total(row.items, item => item.outstandingToPay)),
        ['Reached by', row => row.ways || 'No contact'],
      ]),
    )
  }),
}
