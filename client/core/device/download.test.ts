// @vitest-environment jsdom
import { expect, test, vi } from 'vitest'
import { fileNameOf, storeFile } from './download.ts'

/**
 * Plays the phone's storage, by path. The file already in it forces the first new report to take
 * another name.
 */
const stored = new Map([['Download/data.csv', 'of last week']])
vi.mock('@capacitor/core', () => ({ Capacitor: { getPlatform: () => 'android' } }))
vi.mock('@capacitor/filesystem', () => ({
  Directory: { ExternalStorage: 'EXTERNAL_STORAGE' },
  Filesystem: {
    requestPermissions: async () => ({ publicStorage: 'granted' }),
    // Gives bare names without the folder, since those are what a new name is compared with.
    readdir: async () => ({ files: [...stored.keys()].map(path => ({ name: path.split('/').pop() })) }),
    writeFile: async ({ path, data }: { path: string; data: string }) => {
      // The content arrives in base64 and is decoded here, so the test can compare plain text.
      stored.set(path, atob(data))
      return { uri: path }
    },
  },
}))

test('on a phone each report gets a file of its own', async () => {
  // The second report must also avoid the first one's name: `data-2.csv` is taken by then, which
  // leaves `data-3.csv`.
  for (const text of ['of today', 'of this month']) await storeFile('data.csv', new Blob([text]))
  expect([...stored]).toEqual([
    ['Download/data.csv', 'of last week'],
    ['Download/data-2.csv', 'of today'],
    ['Download/data-3.csv', 'of this month'],
  ])
})

// The path is split before it is decoded, so an encoded slash ends up as an underscore within the
// name. A lone "%" can't be decoded and is replaced as it stands; an empty last part becomes
// "file".
test.each([
  ['https://files.example/GRN/term%20plan.pdf?v=2/3', 'term_plan.pdf'],
  ['https://files.example/a/%E0%A4%B9%E0%A4%BF%E0%A4%82%E0%A4%A6%E0%A5%80.pdf', 'हिंदी.pdf'],
  ['https://files.example/a/..%2F..%2Fsecrets', '.._.._secrets'],
  ['https://files.example/a/100%.pdf', '100_.pdf'],
  ['https://files.example/a/', 'file'],
])('%s is stored as %s', (address, name) => {
  expect(fileNameOf(new URL(address))).toBe(name)
})
