/*
 * Tests what `Store` promises about its disk: whole changes, sealed secrets, one server to a
 * folder, and what happens when a step fails. Most of it shows only from outside, so the tests
 * open the same folder again, search the raw data file or start a second process.
 */
import { spawn } from 'node:child_process'
import { once } from 'node:events'
import { mkdtempSync, readFileSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { expect, test, vi } from 'vitest'
import { Schools } from '../../../contract/setup/kinds.ts'
import { Store } from './store.ts'

test('a change is whole or not at all, and is there when the server comes back', async () => {
  const folder = mkdtempSync(join(tmpdir(), 'orbilane-'))
  const store = new Store(folder)
  const heard: string[] = []
  store.onChange(changed => heard.push([...changed.get('School')!].join()))
  const name = (name: string) => ({ set: { schoolName: name } })

  await store.change(() => store.put(Schools, { _id: 'GRN', schoolName: 'Green' } as never))
  await expect(
    store.change(() => {
      store.update(Schools, 'GRN', name('Half'))
      store.put(Schools, { _id: 'NEW' } as never)
      // Throws because there is no such record, after two writes that were already made in memory
      // and must both be undone.
      store.update(Schools, 'gone', name('Never'))
    }),
  ).rejects.toThrow('no longer exists')
  expect(store.find(Schools).map(school => school.schoolName)).toEqual(['Green'])

  // @ts-expect-error: work that waits doesn't compile, and is undone where it comes about all the same.
  const waiting = store.change(async () => {
    // An async function runs at once up to its first `await`, so this write does happen before
    // `change` sees a promise and undoes it.
    store.update(Schools, 'GRN', name('Half'))
    await Promise.resolve()
    // Comes after the journal is closed, so the write throws. `change` has already attached a
    // `catch` to that promise, which keeps this from surfacing as an unhandled rejection.
    store.update(Schools, 'GRN', name('Late'))
  })
  await expect(waiting).rejects.toThrow("can't wait")
  expect(store.get(Schools, 'GRN')).toMatchObject({ schoolName: 'Green' })

  await store.change(() => store.update(Schools, 'GRN', name('Green Valley')))
  // One for the first `put` and one for Green Valley; the two refused changes were told to nobody.
  expect(heard).toEqual(['GRN', 'GRN'])
  expect(() => store.update(Schools, 'GRN', name('Outside'))).toThrow()
  await store.close()

  const again = new Store(folder)
  expect(again.get('School', 'GRN')).toMatchObject({ schoolName: 'Green Valley' })
  await again.close()
  rmSync(folder, { recursive: true })
})

test('a secret lies sealed on the disk, and opens only with its key', async () => {
  const folder = mkdtempSync(join(tmpdir(), 'orbilane-'))
  const gateway = { _id: 'GRN-SMS', schoolId: 'GRN', code: 'SMS', smsURL: 'sms.example', part1: '?key=hush' } as const
  const store = new Store(folder)
  await store.change(() => store.put('SchoolInt', gateway))
  await store.close()
  // Latin-1 gives each byte one character, so a binary file can be searched for text.
  const disk = readFileSync(join(folder, 'records/data.mdb'), 'latin1')
  // The address isn't secret. Finding it proves that the search works, and so that the missing
  // `part1` means something.
  expect([gateway.smsURL, gateway.part1].map(text => disk.includes(text))).toEqual([true, false])

  const again = new Store(folder)
  expect(again.get('SchoolInt', 'GRN-SMS')).toEqual(gateway)
  await again.close()
  // The next store makes a new key, which can't open the old record. This needs a run without a
  // seal key in the settings.
  rmSync(join(folder, 'seal.key'))
  expect(() => new Store(folder)).toThrow('sealed with another key')
  rmSync(folder, { recursive: true })
})

test('a second server is refused the folder until the first has ended, however it ended', async () => {
  const folder = mkdtempSync(join(tmpdir(), 'orbilane-'))
  await new Store(folder).close()
  const disk = JSON.stringify({ path: join(folder, 'records') })
  // Reading gives the child a line in the list of readers, and the interval keeps it alive.
  const reading = `import('lmdb').then(({ open }) => console.log([...open(${disk}).getRange({})].length))`
  const first = spawn(process.execPath, ['-e', `${reading}; setInterval(() => {}, 1000)`])
  // Its output shows that it has read; before that, the store might find itself alone.
  await once(first.stdout, 'data')
  expect(() => new Store(folder)).toThrow('Another server')
  // Leaves the child no chance to tidy up, so its line has to go without its help.
  first.kill('SIGKILL')
  await once(first, 'exit')
  await new Store(folder).close()
  rmSync(folder, { recursive: true })
})

test('a change stands though what follows it fails, and one that the disk refuses is told to nobody', async () => {
  const folder = mkdtempSync(join(tmpdir(), 'orbilane-'))
  const [failed, followed, told] = [vi.fn(), vi.fn(), vi.fn()]
  const store = new Store(folder, undefined, failed)
  vi.spyOn(console, 'error').mockImplementationOnce(() => {})
  await store.change(() => {
    store.put(Schools, { _id: 'GRN' } as never)
    // Throws an error that isn't a `Refused`, so it is logged, which the spy silences once, and
    // the next work still runs.
    store.afterwards(() => expect.unreachable())
    store.afterwards(followed)
  })
  expect(followed).toHaveBeenCalled()

  await store.close()
  // With the disk closed, the removal succeeds in memory and fails in the commit.
  const lost = store.change(() => store.remove(Schools, 'GRN'))
  // The change has already run as far as its commit, so `told` is queued behind it instead of
  // being called at once.
  store.whenKept(told)
  await expect(lost).rejects.toThrow()
  expect([failed.mock.calls.length, told.mock.calls.length]).toEqual([1, 0])
  rmSync(folder, { recursive: true })
})
