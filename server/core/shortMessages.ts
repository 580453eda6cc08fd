import { SmsUses } from '../../contract/setup/sms.ts'
import { type Letter, send } from './outbox.ts'
import type { Records } from './store.ts'

const names = { sms: 'SMS', voice: 'VoiceSMS' } as const

interface ShortMessage extends Pick<Letter, 'to'> {
  by: keyof typeof names
  body: string
}

/** A school pays for each SMS and each voice call, so a record says how many went out. */
export function sendShort(store: Records, schoolId: string, letter: ShortMessage, at = new Date()) {
  const count = send(store, letter)
  if (count) store.put(SmsUses, { schoolId, by: names[letter.by], count, at })
}
