/*
 * Checks file handling at its edges: an upload over HTTP that can't be written, and byte ranges of
 * a file of 100 bytes.
 */
import { once } from 'node:events'
import { createServer } from 'node:http'
import type { AddressInfo } from 'node:net'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { describe, expect, it } from 'vitest'
import { settings } from '../../settings.ts'
import { answerFile, expectFile, partOf } from './files.ts'

it('tells the sender of a large file that the disk doesn’t take it', async () => {
  // The folder is missing, so opening the part file fails with a system error, and the sender gets
  // a 507 instead of a broken line.
  settings.data = join(tmpdir(), 'nothing can be written here')
  const server = createServer(answerFile).listen(0, '127.0.0.1')
  await once(server, 'listening')
  const size = 20_000_000
  const address = `http://127.0.0.1:${(server.address() as AddressInfo).port}${expectFile('film.mp4', size)}`
  const answer = await fetch(address, { method: 'PUT', body: Buffer.alloc(size) })
  expect([answer.status, await answer.text()]).toEqual([507, expect.stringContaining('was not stored')])
  server.close()
})

describe('the part of a file that a request asks for', () => {
  // An end beyond the file is cut: 90-500 stops at 99. The last 0 bytes would start at 100, past
  // the end, hence none.
  it.each([
    [undefined, undefined],
    ['bytes=0-', { start: 0, end: 99 }],
    ['bytes=10-19', { start: 10, end: 19 }],
    ['bytes=90-500', { start: 90, end: 99 }],
    ['bytes=-30', { start: 70, end: 99 }],
    ['bytes=-500', { start: 0, end: 99 }],
    ['bytes=100-', 'none'],
    ['bytes=-0', 'none'],
    ['bytes=0-9, 20-29', undefined],
    ['pages=1-2', undefined],
  ])('%s', (range, part) => expect(partOf(range, 100)).toEqual(part))
})
