// @vitest-environment jsdom
import { expect, test, vi } from 'vitest'
import { account } from '../service/connection.ts'
import type { OpenPress } from '../service/press.ts'
import { answered } from './entry.ts'
import { questions, toasts } from './notices.ts'
import { bringEntries } from './onDevice.ts'

// Every question gets a yes, so a press with `hasLeft` counts as done.
vi.mock('../service/connection.ts', async original => ({ ...(await original<object>()), question: async () => true }))

/**
 * `vi.mock` is lifted above the other statements, so the map that its class uses must be lifted
 * too.
 */
const stored = vi.hoisted(() => new Map<string, { _id: string }>())
vi.mock('../service/deviceStore.ts', () => ({
  DeviceStore: class {
    /**
     * Stores before anything is awaited, so a test can count right after `answered` changes.
     */
    insert = async (record: { _id: string }) => void stored.set(record._id, record)
    open = async () => {}
    find = () => []
    stored = async () => [...stored.values()]
    remove = async (id: string) => void stored.delete(id)
  },
}))

let open: Partial<OpenPress>[] = []
vi.mock('../service/press.ts', async original => ({ ...(await original<object>()), openPresses: () => open }))

test('a press that is answered while the device notes it is not noted for the next visit', async () => {
  account.value = 'asha'
  open = [{ control: '“Update” in “Event”' }]
  answered.value++
  expect(stored.size).toBe(1)
  open = []
  // The first write is still pending here. The record goes because `hadPresses` was set before
  // that write was awaited.
  answered.value++
  expect(stored.size).toBe(0)
})

test.each([
  [false, '“Send” has arrived.', []],
  [true, undefined, ['The page closed before all of it could leave.']],
])(
  'of a press that sends its photos one by one (%s) nobody hears that it has arrived',
  async (inParts, told, asked) => {
    toasts.value = []
    const press = { number: '1', since: Date.now(), control: '“Send”', inParts, hasLeft: true }
    // Without a `key` it isn't brought back as an entry; as its page isn't this one, its presses
    // are followed up.
    stored.set('gone', { _id: 'gone', person: 'asha', page: 'gone', dt: Date.now(), presses: [press] } as never)
    await bringEntries('asha')
    expect(toasts.value[0]?.text).toBe(told)
    // `questions` isn't emptied between the rows, so the one that asks nothing comes first.
    expect(questions.value.map(({ text }) => text)).toEqual(asked.map(text => expect.stringContaining(text)))
  },
)
