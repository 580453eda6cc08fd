import { account } from '../service/connection.ts'
import { DeviceStore } from '../service/deviceStore.ts'
import { newId } from '../service/ids.ts'
import { answered, type Plain, plainEntries, waiting } from './entry.ts'

/**
 * A phone that opens its camera or takes a call drops the page without asking. So entries are kept on the device for their
 * account, passwords aside. They come back with their page, and go with the sign-out.
 */

const device = new DeviceStore('Entries')
/** Each page that lives holds a lock of this name: what another one shows isn't offered twice. */
const page = newId()

const month = 30 * 86_400_000
const idOf = (person: string, key: string) => `${person} ${key}`

/** What the device has of this page. */
let kept = new Map<string, Plain>()

const isSame = (one: Plain | undefined, other: Plain) =>
  one?.sentAt === other.sentAt && !!one?.parts.every((part, at) => part === other.parts[at])

/** Writes what has changed since last time. */
export async function keepEntries() {
  const person = account.peek()
  if (!person) return
  const before = kept
  kept = plainEntries()
  const changed = [...kept].filter(([key, entry]) => !isSame(before.get(key), entry))
  const gone = [...before.keys()].filter(key => !kept.has(key))
  await Promise.all([
    ...changed.map(([key, entry]) =>
      device.insert({ _id: idOf(person, key), person, key, page, dt: Date.now(), ...entry }),
    ),
    ...gone.map(key => device.remove(idOf(person, key))),
  ])
}

/** Brings back what this person entered on pages that are gone. */
export async function bringEntries(person: string) {
  kept.clear()
  const { held = [] } = (await navigator.locks?.query()) ?? {}
  const all = await device.stored()
  for (const { _id, dt, key, parts, sentAt, ...of } of all)
    if (dt < Date.now() - month) void device.remove(_id)
    else if (of.person === person && !waiting.has(key) && !held.some(lock => lock.name === of.page))
      waiting.set(key, { parts, sentAt })
}

/** Whether anything of this person isn't stored, in whatever tab. */
export async function hasEntries(person: string) {
  await keepEntries()
  return kept.size > 0 || (await device.stored()).some(each => each.person === person)
}

export async function dropEntries(person: string) {
  for (const { _id, ...of } of await device.stored()) if (of.person === person) void device.remove(_id)
}

/** Typing comes first: what takes long to write is written seldom. */
let pause = 2000
let isDue = false

async function keepSoon() {
  if (isDue) return
  isDue = true
  await new Promise(resolve => setTimeout(resolve, pause))
  isDue = false
  const start = performance.now()
  await keepEntries()
  pause = Math.max(2000, 30 * (performance.now() - start))
}

/** Starts to keep what is entered. */
export function watchEntries() {
  void navigator.locks?.request(page, () => new Promise(() => {}))
  for (const event of ['input', 'change', 'click']) addEventListener(event, keepSoon, true)
  // The last that a page is told before a phone drops it.
  document.addEventListener('visibilitychange', () => document.hidden && void keepEntries())
  // What has arrived must not come back as if it hadn't.
  answered.subscribe(() => void keepEntries())
}
