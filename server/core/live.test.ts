/*
 * Runs a store in a temporary folder and passes its changes to an `Audience`, whose deliveries
 * pile up in `told`, to check that a sorted query with a limit drops its oldest record for a newer
 * one.
 */
import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { expect, test } from 'vitest'
import { contextOf } from './access.ts'
import { Audience, type Delivery } from './live.ts'
import { Store } from './store.ts'

test('a visitor keeps the newest news when one is added', async () => {
  const folder = mkdtempSync(join(tmpdir(), 'orbilane-'))
  const store = new Store(folder)
  const told: Delivery[][] = []
  const audience = new Audience(deliveries => told.push(deliveries))
  store.onChange(changes => audience.hear(changes))
  const add = (_id: string, day: number) =>
    store.change(() =>
      store.put('SchoolNews', { _id, recType: 'news', schoolId: 'GRN', creationDate: new Date(day) } as never),
    )

  await add('first', 1)
  await add('second', 2)
  const order = { sort: { creationDate: -1 }, limit: 2 } as const
  const query = { cache: 'SchoolNews', selector: { schoolId: 'GRN' }, order, open: true } as const
  audience.hold(1, [query], contextOf(store, { userId: undefined } as never))
  await add('third', 3)
  // The third record makes the query fill anew. Ids held before or after are all told again, so
  // `second` is put once more though it stayed, and `first` is dropped.
  const [collection, put, drop] = told.at(-1)![0]!
  expect([collection, put.map(each => each._id).sort(), drop]).toEqual(['schoolnews', ['second', 'third'], ['first']])
  await store.close()
  rmSync(folder, { recursive: true })
})
