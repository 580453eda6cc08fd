/*
 * Runs letters through a real store and reads the files that they become. Every test gets its own
 * temporary data folder, which `send` writes to through the shared settings. A letter is laid only
 * after its change has succeeded, so each test awaits the change before it looks.
 */
import { mkdtempSync, readdirSync, readFileSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterEach, beforeEach, expect, it } from 'vitest'
import { address, settings } from '../../settings.ts'
import { Store } from '../records/store.ts'
import { html, richText } from './markup.ts'
import { limitLettersTo, send } from './outbox.ts'

let store: Store
beforeEach(() => {
  settings.data = mkdtempSync(join(tmpdir(), 'orbilane-'))
  store = new Store(settings.data)
})
afterEach(async () => {
  await store.close()
  rmSync(settings.data, { recursive: true })
})

/**
 * The outbox folder is made with the first letter, so this throws where none was laid.
 */
const laid = () => {
  const outbox = join(settings.data, 'outbox')
  return readdirSync(outbox).map(name => readFileSync(join(outbox, name), 'utf8'))
}

it('sends nothing of a change that fails', async () => {
  const failing = store.change(() => {
    send(store, { by: 'sms', to: '5550001', body: 'Paid' })
    throw new Error('No')
  })
  await expect(failing).rejects.toThrow('No')
  await store.change(() => send(store, { by: 'sms', to: ['5550002', undefined, '5550002'], body: 'Due' }))
  // Exactly one file: the failed change left none, and the repeated and missing numbers were
  // dropped.
  expect(laid()).toEqual([expect.stringMatching(/^To: 5550002\n.*\n\nDue$/m)])
})

it('lets a subject add no header', async () => {
  const subject = 'Hello\nBcc: other@example.org'
  // The line break becomes a space, so `Bcc:` stays part of the subject's value.
  await store.change(() => send(store, { by: 'mail', to: 'one@example.org', subject, body: html`<p>${'<'}</p>` }))
  expect(laid()[0]).toContain(
    'Subject: Hello Bcc: other@example.org\nContent-Type: text/html; charset=utf-8\n\n<p>&lt;</p>',
  )
})

it("gives a mail's pictures addresses that a mailbox can load", async () => {
  const body = richText('<img src="/files/1/map.png"><img src="https://example.org/b.png">')
  await store.change(() => send(store, { by: 'mail', to: 'one@example.org', subject: 'The way', body }))
  expect(laid()[0]).toContain(`<img src="${address()}/files/1/map.png"><img src="https://example.org/b.png">`)
})

it('keeps strangers from flooding one recipient, however they spell the address', () => {
  // Five is the default limit. The sixth try counts for the same recipient because the key is
  // trimmed and lower-cased; another address has its own count.
  for (let count = 0; count < 5; count++) limitLettersTo('kim@example.org')
  expect(() => limitLettersTo(' Kim@example.org')).toThrow('too often')
  limitLettersTo('lee@example.org')
})
