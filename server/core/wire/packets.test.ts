/*
 * Checks that entriesIn steps over each kind of value by its right length and counts nothing but
 * list and record entries.
 */
import parser from 'socket.io-msgpack-parser'
import { expect, test } from 'vitest'
import { entriesIn } from './packets.ts'

// The library's types say otherwise.
const packed = (value: unknown) => (new parser.Encoder().encode(value) as unknown as [Buffer])[0]

test('entries are counted past every kind of value, whatever its bytes look like', () => {
  const lengths = [3, 40, 300, 70_000]
  // Read as a first byte, 0x91 adds one entry, so a value measured too short spoils the count.
  const values = [
    null,
    undefined,
    true,
    0x91,
    0x9191,
    0x91919191,
    2 ** 40 + 0x91,
    -0x6f,
    -0x6f6f,
    -0x6f6f6f6f,
    -1,
    1.1,
    new Date(0x9191 * 1000),
    new Date(0x91919191),
    new Date(-0x6f6f),
    ...lengths.flatMap(length => ['ё'.repeat(length), Buffer.alloc(length, 0x91), new Uint8Array(length).buffer]),
  ]
  for (const value of values) expect(entriesIn(packed([value, [1, 2]]))).toBe(4)
  for (const length of lengths) {
    const list = Array(length).fill('x')
    // The outer list has 2 entries, and the list and its copy as a record have length each: 8 for
    // 3.
    expect(entriesIn(packed([list, { ...list }]))).toBe(2 + 2 * length)
  }
})
