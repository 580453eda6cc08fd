import { checkRecord } from '../contract/check.ts'
import { Query, type WebsiteMethods } from '../contract/website.ts'
import { anyone, type Handlers, wrong } from './core/access.ts'
import { sendMail } from './core/mail.ts'
import type { Store } from './core/store.ts'
import { settings } from './settings.ts'

function contactOf(store: Store, school: string | undefined) {
  const [office] = store.get('School', school)?.contact ?? []
  return office && { ph: office.mainContactPhone ?? office.mainContactMobile, mail: office.mailID }
}

export const methods: Handlers<WebsiteMethods> = {
  getsklcontact: anyone(({ everything }, school) => contactOf(everything, school)),

  sendEmailQuery: anyone(async ({ everything }, given) => {
    const { value: query, problems } = checkRecord(Query, given)
    if (problems) throw wrong(problems[0]!.text)
    if (query.check) throw wrong('Please untick the box that asks whether you are human.')
    const { name, address, mobileNo, mailID, message, schoolId } = query
    const sender = Object.entries({ Name: name, Email: mailID, Phone: mobileNo, Address: address, School: schoolId })
    const lines = sender.flatMap(([label, value]) => (value ? `${label}: ${value}` : []))
    for (const to of new Set([settings.supportMail, contactOf(everything, schoolId)?.mail]))
      if (to) await sendMail(to, 'A question', [...lines, '', message.replaceAll('\r', '\n')].join('\n'))
  }),
}
