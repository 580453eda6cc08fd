/*
 * Checks `problemWith` at the edges of its rules: a file of exactly the limit passes, one byte
 * more is refused.
 */
import { expect, it } from 'vitest'
import { type Directive, problemWith } from './files.ts'

const MB = 1024 * 1024
const [png, pdf, mp3] = ['image/png', 'application/pdf', 'audio/mpeg']

// A row without a fourth entry expects no problem: `problem` is then undefined, as is the result
// when every check passes.
it.each<[Directive, string, number, string?]>([
  ['imageLoadL', png, 10 * MB],
  ['imageLoadL', png, 10 * MB + 1, 'file is too large: at most 10 MB can be loaded here.'],
  ['otherLoad', png, 10 * MB + 1],
  ['imageLoadS', pdf, 1, 'file can’t be loaded here, only PNG, JPEG and GIF pictures.'],
  ['resLoad', pdf, 1],
  ['resLoad', pdf, 0, 'file is empty.'],
  ['audioLoad', mp3, 2 * MB],
  ['audioLoad', mp3, 2 * MB + 1, 'file is too large: at most 2 MB can be loaded here.'],
])('%s, %s, %i bytes: %s', (directive, type, size, problem) =>
  expect(problemWith({ name: 'file', type, size }, directive)).toBe(problem),
)
