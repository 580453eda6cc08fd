/*
 * Checks the grouping of copies where names can't help: all files here are called image.jpg, so
 * only their directives tell them apart.
 */
import { expect, test } from 'vitest'
import type { Directive } from '../../../contract/files.ts'
import { copiesOf } from './stored.ts'

const file = (src: string, directive?: Directive) => ({ src, filename: 'image.jpg', directive })

// In the last case b finds imageLoadL taken beside a, and starts a second group.
test.each([
  ['two photos of one name', [file('a', 'otherLoad'), file('b', 'otherLoad')], [['a'], ['b']]],
  ['two of unknown ways', [file('a'), file('b')], [['a'], ['b']]],
  [
    'two pictures with a small copy each',
    [file('a', 'imageLoadL'), file('a1', 'imageLoadS'), file('b', 'imageLoadL'), file('b1', 'imageLoadS')],
    [
      ['a', 'a1'],
      ['b', 'b1'],
    ],
  ],
])('%s are told apart', (_, files, sources) =>
  expect(copiesOf(files).map(copies => copies.map(({ src }) => src))).toEqual(sources),
)
