/*
 * Pins down the rules for who may see and open a student in a class list, as tables of cases run
 * against openingOf and shownOf. Both take plain values, so no service or screen is needed.
 */
import { expect, test } from 'vitest'
import { dateOf, today } from '../../../contract/days.ts'
import { openingOf, shownOf, type Viewer } from './opening.ts'

/**
 * Employee E1, who is no administrator and has the one child 'own', unless a case overrides it
 * through more.
 */
const acting = (role: string | undefined, more?: Partial<Viewer>): Viewer => ({
  isAdmin: false,
  role,
  employee: 'E1',
  students: ['own'],
  ...more,
})
/**
 * Only the headTeacher value 'Class-Teacher' makes a leader: E1 is listed too but counts as a
 * subject teacher, while E2 leads the class.
 */
const classTeacher = [
  { _id: 'E1', teacherID: '1', teacherName: 'A', headTeacher: 'Teacher' },
  { _id: 'E2', teacherID: '2', teacherName: 'B', headTeacher: 'Class-Teacher' },
]

test.each([
  ['an administrator in a group', acting('Teacher', { isAdmin: true }), {}, 'Sport', 'other', 'home'],
  ['a manager in a class', acting('SchoolAdmin'), {}, 'Main', 'other', 'home'],
  ['a manager in a group', acting('SchoolAdmin'), {}, 'Sport', 'other', 'panel'],
  ['a subject teacher', acting('Teacher'), {}, 'Main', 'other', 'refused'],
  ['the same where the school allows it', acting('Teacher'), { optSklStdTeacher: true }, 'Main', 'other', 'home'],
  ['the class teacher of a bus', acting('Teacher', { employee: 'E2' }), {}, 'BusRoute', 'other', 'panel'],
  ['a parent, the own child', acting('Parent'), {}, 'Sport', 'own', 'home'],
  ['a parent, a classmate', acting('Parent'), { optSklStdTeacher: true }, 'Main', 'other', 'refused'],
  ['somebody without a role', acting(undefined), { optSklStdTeacher: true }, 'Main', 'other', 'refused'],
])('a press on a student: %s', (_, viewer, school, typeOfClass, student, leads) => {
  // No studentList is passed, so it defaults to empty and nobody counts as having left or as
  // unconfirmed. The bus case shows the last step: E2 leads the class and may open the student,
  // but 'BusRoute' is not 'Main', which gives 'panel'.
  expect(openingOf(student, viewer, school, { typeOfClass, classTeacher })).toBe(leads)
})

// A last day of today already counts as having left, so 'gone' is refused although E2 leads the
// class. For 'new' the filled enteredBy is met before the type of class is looked at, hence
// 'unconfirmed' and not 'home'.
test('a class teacher is not led to the home of a student who has left the class, or whom she has added', () => {
  const studentList = [{ _id: 'here' }, { _id: 'gone', dol: dateOf(today()) }, { _id: 'new', enteredBy: 'E2' }]
  const opens = (student: string) =>
    openingOf(student, acting('Teacher', { employee: 'E2' }), {}, { typeOfClass: 'Main', classTeacher, studentList })
  expect([opens('here'), opens('gone'), opens('new')]).toEqual(['home', 'refused', 'unconfirmed'])
})

test.each([
  ['Parent', 'other', { optSklPhoto: true }, 'all'],
  ['Parent', 'other', {}, 'no photo'],
  ['Parent', 'other', { optSklPhoto: true, optSklPhotoHide: true }, 'nothing'],
  ['Parent', 'other', undefined, 'nothing'],
  ['Parent', 'own', { optSklPhotoHide: true }, 'all'],
  ['Teacher', 'other', { optSklPhotoHide: true }, 'all'],
])('a %s sees of the %s child under %j: %s', (role, student, school, shown) => {
  expect(shownOf(student, acting(role), school)).toBe(shown)
})
