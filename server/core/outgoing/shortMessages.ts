import { SmsGateways, SmsTemplates, SmsUses } from '../../../contract/setup/kinds.ts'
import { maskedRequest, type SchlSmsTemplate } from '../../../contract/setup/sms.ts'
import type { Records } from '../records/records.ts'
import { type Letter, recipientsOf, send } from './outbox.ts'

const names = { sms: 'SMS', voice: 'VoiceSMS' } as const

interface ShortMessage extends Pick<Letter, 'to'> {
  by: keyof typeof names
  body: string
  /** The kind of message, where it is one of those that providers know by an id. */
  template?: SchlSmsTemplate['templateCode']
}

/** Unlike `encodeURIComponent`, it doesn't throw at half an emoji. */
const encoded = (text: string) => new URLSearchParams({ '': text }).toString().slice(1)

const requestFor = (store: Records, schoolId: string, by: ShortMessage['by'], numbers = '', text = '') =>
  maskedRequest(store.first(SmsGateways, { schoolId, code: names[by] }) ?? {}, numbers, text)?.join('')

/** Whether the school has a provider for them. */
export const sendsShort = (store: Records, schoolId: string, by: ShortMessage['by'] = 'sms') =>
  !!requestFor(store, schoolId, by)

/**
 * The letter says how the school's provider would be called; without one nothing goes out. A school pays for each SMS and
 * each voice call, so a record says how many there were.
 */
export function sendShort(store: Records, schoolId: string, { template, ...letter }: ShortMessage, at = new Date()) {
  const numbers = recipientsOf(letter).map(number => `${encoded(number)};`)
  const Request = requestFor(store, schoolId, letter.by, numbers.join(''), encoded(letter.body))
  if (!Request) return
  const headers = {
    Request,
    Template: template && store.first(SmsTemplates, { schoolId, templateCode: template })?.templateId,
  }
  const count = send(store, { ...letter, headers })
  if (count) store.put(SmsUses, { schoolId, by: names[letter.by], count, at })
}
