/*
 * Feeds form values, stored records and small pick lists to `completed` and checks what gets
 * merged. The cases cover which source wins for a field, how stops are sorted, and what happens to
 * a choice that is empty or no longer listed. Nothing is shared between cases but the lists, which
 * are only read.
 */
import { describe, expect, it } from 'vitest'
import type { PackedList, PickEntry } from '../../../contract/setup/pickLists.ts'
import { completed } from './completion.ts'

/**
 * The parts of `valuel` are told apart by their position, and each list has its own order: for
 * "MAT" the third part becomes `_id`, which replaces the "GRN-MAT" built from school and choice.
 * "L2|" has an empty location, so that stop gets no `loc` from the list.
 */
const lists: Partial<Record<PackedList, PickEntry[]>> = {
  stdlist: [{ value: 'S1', label: '7 Anil', valuel: 'Anil Rao|7' }],
  sublist: [{ value: 'MAT', label: 'MAT', valuel: 'test|Core|m1|Mathematics' }],
  loclist: [
    { value: 'a', label: 'Lake Gate', valuel: 'L1|18.5,73.8' },
    { value: 'b', label: 'Old Mill', valuel: 'L2|' },
  ],
  badgelist: [{ value: 'FALCON', label: 'Falcon House', valuel: 'Falcon House|/f.png|b1', type: 'House' }],
}
const complete = (values: Record<string, unknown>, stored = {}) =>
  completed(values, stored, list => lists[list] ?? [], 'GRN')

describe('what was chosen from a list is completed', () => {
  // Anil's entry draws on three sources: `rollNo` from the form, `studentName` from the list,
  // which overrules the form, and `stopName` from the stored entry. The stops sort as 1, "2" and
  // then the one without a number, which counts as the largest. A field without a rule, such as
  // `studentName` beside `house`, is left out of the result.
  it.each<[string, object, object, object]>([
    [
      'a student, under the present name',
      { studentList: [{ studentID: 'S1', rollNo: '3', studentName: 'Anil' }] },
      { studentList: [{ studentID: 'S1', stopName: 'Lake Gate' }] },
      {
        studentList: [
          expect.objectContaining({
            _id: 'GRN-S1',
            studentID: 'S1',
            rollNo: '3',
            studentName: 'Anil Rao',
            admissionNo: '7',
            stopName: 'Lake Gate',
          }),
        ],
      },
    ],
    [
      'a subject',
      { subList: [{ subId: 'MAT' }] },
      {},
      {
        subList: [{ subId: 'MAT', _id: 'm1', subject: 'Mathematics', subjectCategory: 'Core', assessmentType: 'test' }],
      },
    ],
    [
      'the stops, in the order of their numbers',
      { busStop: [{ id: 'a' }, { id: 'b', stopNum: '2' }, { id: 'a', stopNum: 1 }] },
      {},
      {
        busStop: [
          expect.objectContaining({ code: 'L1', stopNum: 1, loc: { type: 'Point', coordinates: [73.8, 18.5] } }),
          expect.objectContaining({ code: 'L2', stopName: 'Old Mill' }),
          expect.objectContaining({ code: 'L1', stopName: 'Lake Gate' }),
        ],
      },
    ],
    [
      'a house',
      { house: { badgeId: 'FALCON' }, studentName: 'Anil' },
      {},
      { house: expect.objectContaining({ badgeDesc: 'Falcon House', badgeUrl: '/f.png' }) },
    ],
    [
      'a house that was taken away',
      { house: { badgeId: null, badgeDesc: 'Falcon House', badgeUrl: '/f.png' } },
      { house: { badgeId: 'FALCON' } },
      { house: null },
    ],
    [
      'nobody whom the list has lost: a stored entry stays',
      { studentList: [{ studentID: 'S9', rollNo: '4' }] },
      { studentList: [{ studentID: 'S9', studentName: 'Zoya' }] },
      { studentList: [{ studentID: 'S9', studentName: 'Zoya', rollNo: '4' }] },
    ],
  ])('%s', (_, values, stored, expected) => {
    expect(complete(values as Record<string, unknown>, stored)).toEqual(expected)
  })

  it('refuses a new entry that is in no list', () => {
    expect(() => complete({ studentList: [{ studentID: 'S9' }] })).toThrow("S9 is not in the school's list")
    // The roll number keeps this entry from counting as blank; one with only empty fields would be
    // returned as it is.
    expect(() => complete({ studentList: [{ rollNo: '4' }] })).toThrow('without a choice')
  })

  it('gives a student nothing of the one who stood there before', () => {
    // Fields such as `stopName` are taken from the stored entry of the same student. None is
    // stored for S1, so undefined overwrites what was entered.
    const [entry] = complete({ studentList: [{ studentID: 'S1', stopName: 'Of another' }] }, { studentList: [] })
      .studentList as Record<string, unknown>[]
    expect(entry!.stopName).toBeUndefined()
  })
})
