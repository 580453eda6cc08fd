import type { Doc } from '../collections.ts'
import { choice, hidden, keptSecret, moment, type RecordOf, record, required, text } from '../fields.ts'
import { kind, type RecordOfKind, shaped } from '../kind.ts'

const codes = ['SMS', 'VoiceSMS'] as const

const written = { creationId: text('', hidden), creationDate: moment('', hidden) }
const secret = { secret: true } as const

/** A request to the provider is the address and the three pieces, with the numbers and the text between the pieces. */
export const SchlSmsGateway = record({
  schoolId: required(text('schoolId', hidden)),
  code: required(choice('SMS code', codes, hidden)),
  /** 1: the numbers come before the text; 2: after it. */
  smsType: choice('SMS Type', [
    { value: '1', label: 'Type 1' },
    { value: '2', label: 'Type 2' },
  ]),
  smsURL: text('SMS URL'),
  part1: text('Part 1', secret),
  part2: text('Part 2', secret),
  part3: text('Part 3', secret),
  ...written,
})
export type SchlSmsGateway = RecordOf<typeof SchlSmsGateway>
export const SmsGateways = kind('SchoolInt', { code: codes }, 'schoolId', SchlSmsGateway)

/** A gateway as it is told: of a piece, only whether it is set. */
export type GatewayTold = { found: boolean } & Pick<SchlSmsGateway, 'smsType' | 'smsURL' | 'part1' | 'part2' | 'part3'>
/**
 * The request to a provider, piece by piece. Those that hold the school's credentials stand there as their mask. Without a type and
 * an address nobody is called, and the school has no provider.
 */
export function maskedRequest<T>({ smsType, smsURL }: Pick<SchlSmsGateway, 'smsType' | 'smsURL'>, numbers: T, text: T) {
  if (!smsType || !smsURL) return undefined
  const [first, second] = smsType === '1' ? [numbers, text] : [text, numbers]
  return [smsURL, keptSecret, first, keptSecret, second, keptSecret]
}

export type SmsSetUp = Record<'sms' | 'voiceSMS', GatewayTold>

/** The id under which the provider knows one kind of message. */
export const SchlSmsTemplate = record({
  schoolId: required(text('', hidden)),
  templateCode: required(choice('Template Code', ['absence', 'accesscode', 'workingday', 'payfee', 'holiday'])),
  templateId: text('Template Id'),
  ...written,
})
export const SmsTemplates = kind('SchoolInt', { code: 'SMSTemplate' }, 'schoolId', SchlSmsTemplate)
export type SchlSmsTemplate = RecordOfKind<typeof SmsTemplates>

/** To how many numbers one text or one voice message went. Only the server writes and reads these. */
interface SmsUse extends Doc {
  type: 'smsUse'
  schoolId: string
  by: (typeof codes)[number]
  count: number
  at: Date
}
export const SmsUses = kind('AuditLog', { type: 'smsUse' }, 'schoolId', shaped<SmsUse>())
