// @vitest-environment jsdom
import { expect, test, vi } from 'vitest'
import { account } from '../service/connection.ts'
import type { OpenPress } from '../service/press.ts'
import { answered } from './entry.ts'
import './onDevice.ts'

const stored = vi.hoisted(() => new Map<string, { _id: string }>())
vi.mock('../service/deviceStore.ts', () => ({
  DeviceStore: class {
    insert = async (record: { _id: string }) => void stored.set(record._id, record)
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
  answered.value++
  expect(stored.size).toBe(0)
})
