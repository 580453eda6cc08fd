/*
 * Builds contexts from made-up roles and classes and compares each one, as a whole, with the state
 * keys that the choice should set. The builders run while the table is put together, before the
 * first test starts, so one that throws stops the whole table. They depend on their arguments
 * alone, which is why nothing is mocked here.
 */
import { expect, test } from 'vitest'
import type { UsrRole } from '../../../contract/accounts/user.ts'
import { aboutEmployee, aboutStudent, atHome, inClass, onBus } from './context.ts'

/**
 * Both ids are there whatever the flags say, so a result without `student` or `employee` shows
 * that the flag decides, not the id.
 */
const role = (flags: Partial<UsrRole>): UsrRole => ({
  _id: 'r',
  userId: 'u',
  schoolId: 'GRN',
  oDate: new Date(),
  studentId: 'S1',
  employeeId: 'E1',
  ...flags,
})
const acting = (as: string) => ({ role: as, crole: as })
const fiveA = { id: 'GRN-2026-5-A', desc: 'Class 5 A', type: 'Main', classNo: '5-A' }
/**
 * This id already has the school in front, because `inClass` passes it on unchanged, while
 * `atHome` joins "GRN" and "S1" itself.
 */
const diyas = { ...fiveA, studentId: 'GRN-S2', studentName: 'Diya' }
const here = { class: fiveA.id, rolec: fiveA.id }

// `toEqual` takes a key that is undefined as absent, but fails on an extra key with a value.
test.each([
  [
    'an administrator who also teaches and has children',
    atHome(role({ admin: true, teacher: true, parent: true })),
    acting('SchoolAdmin'),
  ],
  [
    'a student whose record is a parent’s too',
    atHome(role({ student: true, parent: true })),
    { ...acting('Student'), student: 'GRN-S1' },
  ],
  [
    'a parent who works here',
    atHome(role({ parent: true, employee: true })),
    { ...acting('Parent'), employee: 'GRN-E1' },
  ],
  ['an employee who does not teach', atHome(role({ employee: true })), { ...acting('Teacher'), employee: 'GRN-E1' }],
  ['a driver', atHome(role({ driver: true })), {}],
  ['nobody known', atHome(undefined), {}],

  [
    'a class as its teacher',
    inClass(fiveA, 'Teacher'),
    { ...acting('Teacher'), ...here, rolep: 'Teacher of Class 5 A' },
  ],
  [
    'a class as its student',
    inClass(diyas, 'Student'),
    { ...acting('Student'), ...here, rolep: 'Student of Class 5 A', student: 'GRN-S2' },
  ],
  [
    'a class of one of several children',
    inClass(diyas, 'Parent'),
    { ...acting('Parent'), ...here, rolep: 'Parent of Diya in Class 5 A', student: 'GRN-S2' },
  ],

  ['a child', aboutStudent('GRN-S2', 'Parent'), { role: 'Parent', student: 'GRN-S2' }],
  ['an employee', aboutEmployee('GRN-E1'), { role: 'Teacher', employee: 'GRN-E1' }],
  [
    'a parent’s bus',
    onBus('GRN-2026-Route1', role({ parent: true })),
    { role: 'Parent', class: 'GRN-2026-Route1', rolec: 'GRN-2026-Route1' },
  ],
  [
    'a driver’s bus',
    onBus('GRN-2026-Route1', role({ driver: true })),
    { role: 'Student', class: 'GRN-2026-Route1', rolec: 'GRN-2026-Route1' },
  ],
])('%s', (_, context, expected) => expect(context).toEqual(expected))
