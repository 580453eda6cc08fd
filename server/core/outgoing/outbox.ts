import { mkdirSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { address, settings } from '../../settings.ts'
import type { Records } from '../records/records.ts'
import { attempt } from '../signIn/limits.ts'
import { keepForReaders } from '../wire/namedFiles.ts'
import type { Markup } from './markup.ts'

/** All that leaves the server for people. Nothing is sent: each letter is a file that whoever tries the system can read. */

export type Letter = {
  /** Mail addresses, phone numbers, user ids for a push, a chat's channels, a provider's address. Missing ones are passed over. */
  to: string | undefined | readonly (string | undefined)[]
  /** What else whoever delivers it is told. */
  headers?: Record<string, string | undefined>
} & (
  | { by: 'mail'; subject: string; body: string | Markup }
  | { by: 'push'; subject: string; body: string }
  | { by: 'sms' | 'voice' | 'chat' | 'provider'; subject?: undefined; body: string }
)

export const recipientsOf = ({ to }: Pick<Letter, 'to'>) => [
  ...new Set([to].flat().flatMap(each => each?.trim() || [])),
]

/** Goes out once the change that it is part of is on disk, and not at all when that fails. Answers to how many. */
export function send(store: Pick<Records, 'afterwards'>, letter: Letter): number {
  const recipients = recipientsOf(letter)
  const tells = recipients.map(recipient => `${letter.by} ${recipient}`)
  if (recipients.length && !isHeld) store.afterwards(() => lay(letter, recipients), tells)
  return recipients.length
}

/**
 * For letters that a stranger can set off: refuses when this recipient had enough of them lately. Ask before looking the
 * recipient up, or the refusal tells who is known here.
 */
export function limitLettersTo(recipient: string, most = 5) {
  attempt(`letter to ${recipient.trim().toLowerCase().slice(0, 300)}`, most)
}

let isHeld = false

/** For work that only acts out the past, as the sample does. */
export function withoutSending(work: () => void) {
  isHeld = true
  try {
    work()
  } finally {
    isHeld = false
  }
}

/** A mailbox doesn't know where the school's own pictures and pages are. */
const withWholeAddresses = (body: string) => body.replace(/(\s(?:href|poster|src)=["']?)\/(?!\/)/gi, `$1${address()}/`)

let laid = 0

function lay({ by, subject, body, headers: more }: Letter, recipients: string[]) {
  const all = recipients.join(', ')
  // Whoever gets a mail reads to whom else it is addressed.
  const isBlind = by === 'mail' && recipients.length > 1
  const head = {
    By: by,
    ...(isBlind ? { To: 'undisclosed-recipients:;', Bcc: all } : { To: all }),
    Subject: subject,
    ...more,
    'Content-Type': `text/${typeof body === 'string' ? 'plain' : 'html'}; charset=utf-8`,
  }
  // A line break in a value would begin a header of the writer's own.
  const headers = Object.entries(head).flatMap(([name, value]) =>
    value ? `${name}: ${value.replace(/\s+/g, ' ')}` : [],
  )
  const when = `${new Date().toISOString().replace(/[:.]/g, '-')}-${String(++laid).padStart(6, '0')}`
  const name = `${when}-${by}-${recipients[0]!.replace(/[^\w@.-]/g, '_').slice(0, 100)}.${by === 'mail' ? 'eml' : 'txt'}`
  const folder = join(settings.data, 'outbox')
  const text = typeof body === 'string' ? body : withWholeAddresses(String(body))
  try {
    mkdirSync(folder, { recursive: true })
    writeFileSync(join(folder, name), `${headers.join('\n')}\n\n${text}\n`)
    keepForReaders(join(settings.data, 'files'), text)
  } catch (error) {
    // The change itself is stored: told that it failed, people would make it a second time.
    console.error(error)
  }
}
