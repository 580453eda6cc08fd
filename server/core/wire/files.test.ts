import { describe, expect, it } from 'vitest'
import { partOf } from './files.ts'

describe('the part of a file that a request asks for', () => {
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
