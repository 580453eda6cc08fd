import { maskedRequest, type SchlSmsTemplate, SmsGateways, SmsTemplates, SmsUses } from '../../../contract/setup/sms.ts'
import type { Records } from '../records/store.ts'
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

/**
 * The letter says how the school's provider would be called, if the school has set one up. A school pays for each SMS and
 * each voice call, so a record says how many went out.
 */
export function sendShort(store: Records, schoolId: string, { template, ...letter }: ShortMessage, at = new Date()) {
  const code = names[letter.by]
  const gateway = store.first(SmsGateways, { schoolId, code })
  const numbers = recipientsOf(letter).map(number => `${encoded(number)};`)
  const headers = {
    Request: gateway && maskedRequest(gateway, numbers.join(''), encoded(letter.body))?.join(''),
    Template: template && store.first(SmsTemplates, { schoolId, templateCode: template })?.templateId,
  }
  const count = send(store, { ...letter, headers })
  if (count) store.put(SmsUses, { schoolId, by: code, count, at })
}
