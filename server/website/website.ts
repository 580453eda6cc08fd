/*
 * Answers a visitor's calls and subscriptions for a school's site: contact details, a question to
 * the school, the state of admission, and the live pages, news and groups. contactOf serves both
 * the contact call and the question, so the address shown is also the one written to. A question
 * passes the checkbox and the limits before it is sent, and becomes a notice to the administrators
 * where the school has no address.
 */
import { Classes } from '../../contract/classes/kinds.ts'
import { Schools } from '../../contract/setup/kinds.ts'
import { WebPages } from '../../contract/website/kinds.ts'
import { isOpen } from '../admissions/applications.ts'
import { optionsOf } from '../admissions/rules.ts'
import { holdersOf, notify } from '../core/outgoing/notify.ts'
import { limitLettersTo, send } from '../core/outgoing/outbox.ts'
import type { Records } from '../core/records/records.ts'
import { anyone, type Handlers, wrong } from '../core/rights/access.ts'
import { attempt } from '../core/signIn/limits.ts'
import { type Publishers, records } from '../core/wire/live.ts'
import { settings } from '../settings.ts'
import { offered } from './rules.ts'

/**
 * The telephone comes from the first contact, the mail from the first that has one, so the two may
 * belong to different people. A school without contacts gives undefined.
 */
function contactOf(store: Records, school: string | undefined) {
  const contacts = store.get(Schools, school)?.contact ?? []
  const [office] = contacts
  const mail = contacts.find(each => each.mailID)?.mailID
  return office && { ph: office.mainContactPhone ?? office.mainContactMobile, mail }
}

export const methods: Handlers = {
  getsklcontact: anyone(({ everything }, school) => contactOf(everything, school)),

  sendEmailQuery: anyone(({ everything, connection }, query) => {
    // The box must stay unticked; a ticked one ends the call before anything is counted or sent.
    if (query.check) throw wrong('Please untick the box that asks whether you are human.')
    const { name, address, mobileNo, mailID, message, schoolId } = query
    const sender = Object.entries({ Name: name, Email: mailID, Phone: mobileNo, Address: address, School: schoolId })
    // Empty fields leave no line: without an address, the letter goes from Phone straight to
    // School.
    const lines = sender.flatMap(([label, value]) => (value ? `${label}: ${value}` : []))
    const office = contactOf(everything, schoolId)?.mail
    // Both limits come before send. The second is set on the school's address, or on support's
    // where the school has none.
    attempt(`question from ${connection.address}`, 10)
    limitLettersTo(office ?? settings.supportMail, 30)
    const body = [...lines, '', message.replaceAll('\r', '\n')].join('\n')
    send(everything, { by: 'mail', to: [settings.supportMail, office], subject: 'A question', body })
    // A school without a mail address reads it here.
    if (!office && schoolId)
      notify(everything, holdersOf(everything, schoolId, ['admin']), {
        schoolId,
        text: `A question from the school’s site. ${body}`,
      })
  }),

  chkAdm: anyone(({ everything }, school) =>
    isOpen(everything, school) ? { open: true, openFor: optionsOf(everything, school)?.admitClass } : { open: false },
  ),
}

export const publications: Publishers = {
  sklwebfull: anyone((_, school) => [
    records(WebPages, { sklID: school }, { open: true }),
    records('SchoolNews', { schoolId: school }, { open: true }),
  ]),
  course: anyone((_, schoolID) => [
    records(Classes, { schoolID, status: true, publishWeb: true }, { fields: offered, open: true }),
  ]),
}
