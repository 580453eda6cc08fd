/*
 * Pins when `checkInDue` asks for a check-in, whether it opens by itself and whom it asks about.
 * The time is passed in, so the cases don't depend on the clock; they all play on 2026-06-08.
 */
import { expect, test } from 'vitest'
import { checkInDue } from './checkIn.ts'

/**
 * Sets no mode and no way of opening, so the defaults apply: twice a day, and opening by itself.
 */
const happy = { optSklHappy: true }
const at = (time: string) => new Date(`2026-06-08T${time}:00`)
const employee = { empId: 'E1', empIdf: 'GRN-E1', empName: 'Asha' }

// The edges matter here: 15:00 is still 'Pre' and 15:01 is 'Post'. An earlier answer silences only
// its own day and half.
test.each([
  ['05:59', happy, {}, undefined],
  ['06:00', happy, {}, 'Pre'],
  ['15:00', happy, {}, 'Pre'],
  ['15:01', happy, {}, 'Post'],
  ['23:59', { ...happy, optSklHappyParm1: 'once' }, {}, 'Pre'],
  ['10:00', { ...happy, optSklHappyParm1: 'never' }, {}, undefined],
  ['10:00', happy, { gdfdtpre: '2026-06-08Pre' }, undefined],
  ['10:00', happy, { gdfdtpre: '2026-06-07Pre' }, 'Pre'],
  ['16:00', happy, { gdfdtpre: '2026-06-08Pre' }, 'Post'],
  // Health questions alone follow no mode of their own.
  ['16:00', { optSklCovid: true, optSklHappyParm1: 'once' }, {}, 'Post'],
  ['10:00', {}, {}, undefined],
] as const)('at %s with %o and %o the check-in due is %s', (time, school, profile, half) => {
  expect(checkInDue(school, employee, profile, at(time))?.asked.gdfFlgType).toBe(half)
})

test('opens by itself unless the school makes it optional', () => {
  expect(checkInDue(happy, employee, {}, at('10:00'))?.opens).toBe(true)
  expect(checkInDue({ ...happy, optSklHappyParm2: 'opt' }, employee, {}, at('10:00'))?.opens).toBe(false)
})

const gone = { id: 'gone', studentName: 'Has left the school', left: true }
const toCome = { id: 'toCome', studentName: 'Comes in August', from: '2026-08-01' as const }

test('asks an employee with four children about the employee and the first three', () => {
  // The two who aren't at school stand first on purpose: if the list were cut to three before they
  // were filtered out, 'a' would not be `studentId1`.
  const stdlist = [gone, toCome, ...['a', 'b', 'c', 'd'].map(id => ({ id, studentName: id.toUpperCase() }))]
  const classlist = [
    { id: 'GRN-2026-5-A', type: 'Main', desc: '', classNo: '5-A', studentId: 'a', studentName: 'A' },
    { id: 'GRN-2026-Chess', type: 'Other', desc: '', classNo: 'Chess', studentId: 'a', studentName: 'A' },
  ]
  const asked = checkInDue(happy, { ...employee, parent: true, stdlist, classlist }, {}, at('10:00'))?.asked
  expect(asked).toMatchObject({
    type1: 'StaffParent',
    staff: true,
    staffId: 'GRN-E1',
    studentId1: 'a',
    classes1: ['GRN-2026-5-A'],
    studentId3: 'c',
    student3: true,
  })
  expect(asked).not.toHaveProperty('studentId4')
})

test.each([undefined, {}, { parent: true, stdlist: [] }, { parent: true, stdlist: [gone, toCome] }])(
  'asks %o nothing',
  role => {
    expect(checkInDue(happy, role, {}, at('10:00'))).toBeUndefined()
  },
)
