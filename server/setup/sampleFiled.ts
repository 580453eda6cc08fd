/*
 * Adds what the office of GRN has on file: three past newsletters, one gateway for short messages
 * and three message templates. All ids are fixed, and the dates are counted back from the sample's
 * day.
 */
import { formatDay } from '../../contract/days.ts'
import { Newsletters, SmsGateways, SmsTemplates } from '../../contract/setup/kinds.ts'
import type { Sample } from '../sample/sample.ts'

const newsletters = [
  ['Back to school', 95, 'Welcome back! The new timetable is on the notice board, and the buses run from Monday.'],
  ['Sports day', 62, 'Falcon House has won the relay by a single step. Our thanks to all parents who came to cheer.'],
  ['Science fair', 30, 'Forty projects, two volcanoes and no accident: the winners go on to the fair of the city.'],
] as const

/** What the office has filed and set up: earlier newsletters, and a provider of short messages, but none for voice. */
export default function filed({ add, at, day }: Sample) {
  // The days ago serve three times: in the id, as in GRN-newsletter-95, for the month in the
  // title, and for the time of creation. Two newsletters must therefore not share a number.
  for (const [title, ago, text] of newsletters)
    add(Newsletters, {
      _id: `GRN-newsletter-${ago}`,
      schoolID: 'GRN',
      desc: `${title}, ${formatDay(day(-ago), 'MMMM YYYY')}`,
      content: `<h2>${title}</h2><p>${text}</p>`,
      createdDt: at(-ago),
    })
  add(SmsGateways, {
    _id: 'GRN-SMS',
    schoolId: 'GRN',
    code: 'SMS',
    smsType: '1',
    smsURL: 'https://sms.example/send',
    part1: '?key=sample-sms-key&to=',
    part2: '&text=',
    part3: '&sender=GRNVLY',
  })
  // The position makes the last digit of templateId, so 'absence' ends in 1 and 'payfee' in 3. A
  // new template belongs at the end, or the others change theirs.
  for (const [index, templateCode] of (['absence', 'accesscode', 'payfee'] as const).entries())
    add(SmsTemplates, {
      _id: `GRN-SMSTemplate-${templateCode}`,
      schoolId: 'GRN',
      templateCode,
      templateId: `11070160000${index + 1}`,
    })
}
