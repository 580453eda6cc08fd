/*
 * Checks that labelOf() prefers the list's label and otherwise joins the value and the record's
 * name.
 */
import { expect, test, vi } from 'vitest'
import { labelOf } from './options.ts'

// Only S1 is listed, so S2 has to fall back on its record.
vi.mock('../../core/school/pickLists.ts', () => ({ pickList: () => [{ value: 'S1', label: '2024/1 Asha(GRN-S1)' }] }))

test('who is in the school’s list no more is called as the record has it', () => {
  const student = (studentID: string, studentName: string) =>
    labelOf({ pick: 'stdlist', named: 'studentName' }, studentID, { studentID, studentName })
  expect([student('S1', 'Asha'), student('S2', 'Bela')]).toEqual(['2024/1 Asha(GRN-S1)', 'S2 Bela'])
})
