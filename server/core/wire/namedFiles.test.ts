/*
 * Checks how long uploads stay on the disk, with a real folder and the store of a sample school.
 * Records come to name a file, or cease to, through name and remove, whereupon it is moved at once
 * if need be; deletion waits for tidy, which tidyAfter runs once it has moved the date on. Folder
 * and store are shared by the tests, so each works with a file of its own.
 */
import { randomBytes } from 'node:crypto'
import { existsSync, mkdirSync, readdirSync, utimesSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { afterEach, beforeAll, expect, test, vi } from 'vitest'
import { Students } from '../../../contract/people/kinds.ts'
import { sampleSchool } from '../../testing.ts'
import { send } from '../outgoing/outbox.ts'
import { keepNamedFiles } from './namedFiles.ts'

const { store, data } = sampleSchool()
const folder = join(data, 'files')
let tidy: () => void
beforeAll(() => {
  mkdirSync(folder)
  tidy = keepNamedFiles(store, folder)
})
// A date set by one test would otherwise be where the next starts counting.
afterEach(() => void vi.useRealTimers())

/**
 * Sixteen random bytes make 22 characters in base64url, the length by which an upload is known.
 */
function uploaded(id = randomBytes(16).toString('base64url')) {
  writeFileSync(join(folder, id), 'content')
  // The disk has a clock of its own.
  utimesSync(join(folder, id), new Date(), new Date())
  return {
    address: `/files/${id}/x-ray.png`,
    state() {
      if (existsSync(join(folder, id))) return 'served'
      return readdirSync(folder).some(name => name.startsWith(id)) ? 'set aside' : 'deleted'
    },
  }
}

/** Any kind of record would do: the field is of no schema. */
const put = (_id: string, holds: unknown) =>
  store.withoutRules.put(Students, { ...store.need(Students, 'GRN-S1001'), _id, holds } as never)
const name = (id: string, holds: unknown) => store.change(() => put(id, holds))
const remove = (id: string) => store.change(() => store.withoutRules.remove(Students, id))

function tidyAfter(days: number, work = tidy) {
  // Date.now() already answers the date set before, so days add up: 30, 2 and 3 end on day 35.
  vi.setSystemTime(Date.now() + days * 86_400_000)
  work()
}

// An id is found by the character after it, so the slash may be written in several ways: encoded
// once or twice it begins with a percent sign, as an entity with an ampersand, in JSON with a
// backslash.
test.each<[string, (address: string) => unknown]>([
  ['as a text', address => address],
  ['as the small copy among others', address => [{ src: '/other.png' }, { copies: [{ src: address }] }]],
  ['in formatted text', address => `<p>See <img src="https://school.example${address}"></p>`],
  ['within another address', address => `https://viewer.example/?url=${encodeURIComponent(address)}`],
  ['encoded twice', address => encodeURIComponent(encodeURIComponent(address))],
  ['with entities', address => address.replaceAll('/', '&#x2F;')],
  ['in JSON', address => address.replaceAll('/', '\\/')],
  ['under another name', address => address.replace('x-ray', 'other')],
])('a file stays while a record names it %s, and goes with the last that does', async (_, written) => {
  const file = uploaded()
  await name('GRN-first', { src: file.address })
  await name('GRN-copy', written(file.address))
  await remove('GRN-first')
  tidyAfter(400)
  expect(file.state()).toBe('served')
  await name('GRN-copy', 'nothing')
  expect(file.state()).toBe('set aside')
  tidyAfter(3)
  expect(file.state()).toBe('deleted')
})

test('a file moves from one record to another, and stays when a removal is undone', async () => {
  const file = uploaded()
  await name('GRN-waiting', file.address)
  // Both records are counted before any file is moved: the count goes from 1 to none and back to
  // 1, so the file keeps its place.
  await store.change(() => [store.withoutRules.remove(Students, 'GRN-waiting'), put('GRN-published', file.address)])
  const failing = () => [store.withoutRules.remove(Students, 'GRN-published'), store.need(Students, 'nobody')]
  await expect(store.change(failing)).rejects.toThrow()
  expect(file.state()).toBe('served')
})

test('a file that a letter names outlasts the record from which it was sent', async () => {
  const file = uploaded()
  await name('GRN-note', file.address)
  await store.change(() =>
    send(store, { by: 'mail', to: 'a@home.example', subject: 'Fees', body: `See ${file.address}` }),
  )
  await name('GRN-note', 'the next one')
  tidyAfter(400)
  expect(file.state()).toBe('served')
})

test('a form that was still open brings a file back, however old that is', async () => {
  const file = uploaded()
  await name('GRN-form', file.address)
  tidyAfter(400)
  // Setting aside renews the file's time. Otherwise it would count as 400 days old, and the
  // tidying a day later would delete it.
  await name('GRN-form', 'nothing')
  tidyAfter(1)
  await name('GRN-form', file.address)
  expect(file.state()).toBe('served')
})

test('an upload waits a month for its form; the sample’s files stay', () => {
  // The second id has 22 characters as well; only its beginning keeps it from being tidied.
  const [file, shared] = [uploaded(), uploaded('sample-playgrounds-jpg')]
  const after = (days: number) => [tidyAfter(days), file.state()][1]
  expect([after(30), after(2), after(3)]).toEqual(['served', 'set aside', 'deleted'])
  expect(shared.state()).toBe('served')
})

test('a new start knows what the records name, and brings back what they still do', async () => {
  const file = uploaded()
  await name('GRN-kept', file.address)
  const elsewhere = join(data, 'restarted')
  const id = file.address.split('/')[2]!
  mkdirSync(elsewhere)
  writeFileSync(join(elsewhere, `${id}.aside`), 'content')
  // Reading the store at the start finds GRN-kept, so the file is brought back before its age is
  // looked at.
  tidyAfter(400, keepNamedFiles(store, elsewhere))
  expect(readdirSync(elsewhere)).toEqual([id])
})
