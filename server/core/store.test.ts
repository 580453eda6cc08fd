/*
 * Runs one store on a temporary folder through changes that fail and changes that succeed, then
 * opens the folder a second time to see what reached the disk. A listener collects the ids of each
 * finished change, so that changes which were undone can be shown to have been told to nobody.
 */
import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { expect, test } from 'vitest'
import { Store } from './store.ts'

test('a change is whole or not at all, and is there when the server comes back', async () => {
  const folder = mkdtempSync(join(tmpdir(), 'orbilane-'))
  const store = new Store(folder)
  const heard: string[] = []
  store.onChange(changes => heard.push(changes.map(change => change.id).join()))
  const name = (name: string) => ({ set: { schoolName: name } })

  await store.change(() => store.put('School', { _id: 'GRN', schoolName: 'Green' } as never))
  await expect(
    store.change(() => {
      store.update('School', 'GRN', name('Half'))
      store.put('School', { _id: 'NEW' } as never)
      // Throws after two writes were already made in memory; both must be undone, so that neither
      // "Half" nor the new school is left.
      store.update('School', 'gone', name('Never'))
    }),
  ).rejects.toThrow('no longer exists')
  expect(store.find('School').map(school => school.schoolName)).toEqual(['Green'])

  const within = store.change(() =>
    store.change(() => {
      // The inner change takes back its own write. The outer work only returns the rejected
      // promise, which the caller then receives.
      store.update('School', 'GRN', name('Half'))
      throw new Error('Not now')
    }),
  )
  await expect(within).rejects.toThrow('Not now')
  expect(store.get('School', 'GRN')).toMatchObject({ schoolName: 'Green' })

  // The change is done; that what followed it failed must not end the server.
  const goingOn = store.change(async () => {
    // Begins before the outer work first waits, so it joins the outer change and is stored and
    // told with it.
    await store.change(() => store.update('School', 'GRN', name('Green Valley')))
    throw new Error('No mail was sent')
  })
  await expect(goingOn).rejects.toThrow('No mail was sent')
  // One entry for the first put and one for "Green Valley"; the two changes that were undone left
  // none.
  expect(heard).toEqual(['GRN', 'GRN'])
  expect(() => store.update('School', 'GRN', name('Outside'))).toThrow()
  await store.close()

  const again = new Store(folder)
  expect(again.get('School', 'GRN')).toMatchObject({ schoolName: 'Green Valley' })
  await again.close()
  rmSync(folder, { recursive: true })
})
