/*
 * Gives `openFolder` a data folder that can't be used and checks that it ends the start with a
 * fitting message and lays no sample files there.
 */
import { mkdirSync, mkdtempSync, readdirSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { expect, test, vi } from 'vitest'
import { Rulebook } from './core/rights/rules.ts'
import { openFolder } from './folder.ts'
import { settings } from './settings.ts'

test.each<[string, (folder: string) => void, string]>([
  [
    'files of a school, but no records',
    folder => writeFileSync(join(folder, 'files/an-upload'), 'A photo'),
    'no records',
  ],
  ['records that were cut short', folder => writeFileSync(join(folder, 'records/data.mdb'), 'Half a page'), 'LMDB'],
])('a folder with %s gets no fresh school', async (_, fill, said) => {
  // `openFolder` takes the folder from these shared settings, so they have to point to the new one
  // before it is called.
  settings.data = mkdtempSync(join(tmpdir(), 'orbilane-'))
  for (const name of ['files', 'records']) mkdirSync(join(settings.data, name))
  fill(settings.data)
  const telling = vi.spyOn(console, 'error').mockImplementation(() => {})
  // The real exit would end the test run. Throwing also stops `openFolder` at that point, as an
  // exit would, so it can't go on to fill the folder.
  vi.spyOn(process, 'exit').mockImplementation(() => {
    throw new Error('It ended.')
  })
  await expect(openFolder(new Rulebook([]))).rejects.toThrow('It ended.')
  expect(telling).toHaveBeenCalledExactlyOnceWith(expect.stringMatching(`ORBILANE_DATA: .*${said}`))
  vi.restoreAllMocks()
  expect(readdirSync(join(settings.data, 'files')).join()).not.toContain('sample')
  rmSync(settings.data, { recursive: true })
})
