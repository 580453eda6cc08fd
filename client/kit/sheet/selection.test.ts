// @vitest-environment jsdom
import { expect, test } from 'vitest'
import { SheetRows } from './rows.ts'
import { Selection } from './selection.ts'

// The third text counts as foreign: when the first cells are blank, whole lines are compared, and
// Asha's row here begins with I. So its blank replaces the 1, and the 1 replaces Asha.
test.each([
  ['of the list itself go nowhere', 'I\t1\tAsha\n\t2\tBen', 'I|1|Asha'],
  ['of the list itself with a blank first cell go nowhere', '\t2\tBen', 'I|1|Asha'],
  ['with a blank first cell go in', '\t1\tAsha', 'I||1'],
])('rows that are pasted from the second column on: those %s', async (_, text, first) => {
  const rows = [
    ['I', '1', 'Asha'],
    ['', '2', 'Ben'],
  ]
  const sheet = new SheetRows(['Check', 'Id', 'Name'], rows)
  const selection = new Selection(sheet)
  selection.select({ row: 0, column: 1 })
  await selection.paste(text)
  expect(sheet.values()[0]!.join('|')).toBe(first)
})
