import type { UsrRole } from '../../contract/accounts/user.ts'
import type { Message } from '../../contract/messages/message.ts'
import { wordsOf } from '../../contract/messages/wording.ts'
import { Employees, Students } from '../../contract/people/kinds.ts'
import { familyReach, numbersIn } from '../../contract/people/reach.ts'
import { sendShort, sendsShort } from '../core/outgoing/shortMessages.ts'
import type { Records } from '../core/records/records.ts'
import { wrong } from '../core/rights/access.ts'

/** By type of message, how it reaches a phone. */
const ways: Record<string, 'sms' | 'voice'> = { SMS: 'sms', VoiceSMS: 'voice', SMSVoice: 'voice' }

function numbersOf(store: Records, { alist }: UsrRole) {
  const { empIdf, stdlistKey = [] } = alist?.addInfo ?? {}
  const families = stdlistKey.flatMap(id => familyReach(store.get(Students, id) ?? {}).mobiles)
  return [...numbersIn(store.get(Employees, empIdf)?.mobileNo), ...families]
}

/** Whoever sends one is told so, and doesn't take it for sent. */
export function assertSends(store: Records, { msgType = '', school = '' }: Message) {
  const by = ways[msgType]
  if (by && !sendsShort(store, school, by)) throw wrong('This school sends no text messages or calls by telephone.')
}

/** Sends a published message to the phones of its readers, where it is of a kind that goes there. */
export function sendToPhones(store: Records, message: Message, readers: UsrRole[]) {
  const by = ways[message.msgType ?? '']
  if (!by) return
  const to = readers.flatMap(role => numbersOf(store, role))
  sendShort(store, message.school!, { by, to, body: wordsOf(message) }, message.creationDateChg)
}
