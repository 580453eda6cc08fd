import { groupBy } from '../../../contract/sums.ts'
import { account, question } from '../service/connection.ts'
import { newId } from '../service/ids.ts'
import { type OpenPress, openPresses, timeOf } from '../service/press.ts'
import { device } from './deeds.ts'
import { answered, type Plain, plainEntries, waiting } from './entry.ts'
import { ask, toast } from './notices.ts'

/**
 * A phone that opens its camera or takes a call drops the page without asking. So entries are kept on the device for their
 * account, passwords aside. They come back with their page, and go with the sign-out.
 */

/** Each page that lives holds a lock of this name: what another one shows isn't offered twice. */
const page = newId()

const month = 30 * 86_400_000
/** Somebody may fill in the same form in two tabs. */
const idOf = (person: string, key = '') => `${person} ${page} ${key}`

/** The entries of this page that the device keeps now. */
let kept = new Map<string, Plain>()
let hadPresses = false
// Else those of whoever was signed in before would be taken off the device, as if they had been sent.
account.subscribe(() => {
  kept = new Map()
})

const isSame = (one: Plain | undefined, other: Plain) =>
  one?.sentAt === other.sentAt && !!one?.parts.every((part, at) => part === other.parts[at])

/** Writes what has changed since last time. */
async function keepEntries() {
  const person = account.peek()
  if (!person) return
  const before = kept
  kept = plainEntries()
  const changed = [...kept].filter(([key, entry]) => !isSame(before.get(key), entry))
  const gone = [...before.keys()].filter(key => !kept.has(key))
  const presses = openPresses(person)
  const ofPresses = idOf(person)
  const wereKept = hadPresses
  // As with the entries: the answer may come while this is still being written.
  hadPresses = presses.length > 0
  await Promise.all([
    presses.length
      ? device.insert({ _id: ofPresses, person, page, dt: Date.now(), presses, address: location.href })
      : wereKept && device.remove(ofPresses),
    ...changed.map(([key, entry]) =>
      device.insert({ _id: idOf(person, key), person, key, page, dt: Date.now(), ...entry }),
    ),
    ...gone.map(key => device.remove(idOf(person, key))),
  ])
}

/** Brings back what this person entered on pages that are gone. */
export async function bringEntries(person: string) {
  const { held = [] } = (await navigator.locks?.query()) ?? {}
  const all = await device.stored()
  // What this page itself has kept is free: the service had ended the sign-in, and the person is back.
  const others = new Set(held.map(lock => lock.name).filter(name => name !== page))
  const isFree = (of: Record<string, any>) => of.person === person && !others.has(of.page)
  const taken: string[] = []
  // Of two for the same form the older one waits for another time.
  for (const { _id, dt, key, parts, record, sentAt, isAsSent, ...of } of all.toSorted(
    (one, other) => other.dt - one.dt,
  ))
    if (dt < Date.now() - month) void device.remove(_id)
    else if (key && isFree(of) && !waiting.has(key)) {
      waiting.set(key, { parts, record, sentAt, isAsSent })
      if (of.page !== page) taken.push(_id)
    }
  // From now on they are this page's: once they are stored or discarded, they go from the device too.
  await keepEntries()
  for (const _id of taken) void device.remove(_id)
  void device.open()
  for (const { _id, presses, address, ...of } of all) {
    // Of its own presses a page has told what became of them.
    if (!presses || of.page === page || !isFree(of)) continue
    // Screens ask questions too while a task is at work: those of one control are one matter.
    const matters = [...groupBy(presses as OpenPress[], press => press.control).values()]
    const told: boolean[] = []
    for (const matter of matters) told.push(await followUp(matter, address))
    // Without a line it is found out at the next opening.
    if (!told.includes(false)) void device.remove(_id)
  }
}

/** What became of it. Nobody knows without a line. */
async function outcomeOf(presses: OpenPress[]) {
  if (!presses.some(press => press.hasLeft)) return false
  const asked = question(
    'wasDone',
    presses.map(each => each.number),
  )
  return Promise.race([asked.catch(console.warn), new Promise<void>(resolve => setTimeout(resolve, 5000))])
}

/** Tells what became of it after its page had gone, or answers that this isn't known. Then its form says so. */
async function followUp(presses: OpenPress[], address: string) {
  const press = presses[0]!
  const isCutShort = press.inParts && presses.some(each => each.hasLeft)
  const isDone = isCutShort ? false : await outcomeOf(presses)
  if (isDone) {
    for (const key of press.entries ?? []) if (waiting.get(key)?.isAsSent) waiting.delete(key)
    toast.success(`${press.control} has arrived.`)
  } else if (isDone === false) {
    for (const key of presses.flatMap(({ entries = [] }) => entries)) {
      const left = waiting.get(key)
      if (left) waiting.set(key, { ...left, sentAt: undefined })
    }
    const [fate, what, rest] = isCutShort ? ['cut short', 'all of it', 'the rest'] : ['not sent', 'it', 'it']
    void ask({
      title: `This was ${fate} at ${timeOf(press)}`,
      text: `${press.control}. The page closed before ${what} could leave. Go there to send ${rest}?`,
      confirm: 'Go there',
      cancel: 'Later',
      firm: true,
    }).then(answer => answer && location.assign(address))
  }
  return isDone !== undefined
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

void navigator.locks?.request(page, () => new Promise(() => {}))
for (const event of ['input', 'change', 'click']) addEventListener(event, keepSoon, true)
// The last that a page is told before a phone drops it.
document.addEventListener('visibilitychange', () => document.hidden && void keepEntries())
// What has arrived must not come back as if it hadn't.
answered.subscribe(() => void keepEntries())
