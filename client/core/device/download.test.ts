import { expect, test } from 'vitest'
import { fileNameOf } from './download.ts'

test.each([
  ['https://files.example/GRN/term%20plan.pdf?v=2/3', 'term_plan.pdf'],
  ['https://files.example/a/%E0%A4%B9%E0%A4%BF%E0%A4%82%E0%A4%A6%E0%A5%80.pdf', 'हिंदी.pdf'],
  ['https://files.example/a/..%2F..%2Fsecrets', '.._.._secrets'],
  ['https://files.example/a/100%.pdf', '100_.pdf'],
  ['https://files.example/a/', 'file'],
])('%s is stored as %s', (address, name) => {
  expect(fileNameOf(new URL(address))).toBe(name)
})
