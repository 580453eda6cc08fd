/*
 * Pins down, as tables of cases, what a request for access and a role record must contain, and
 * which requests an inbox search finds. The first two tables compare only the first thing lacking,
 * so the order of the rules and of the schema's fields is part of what they check. The last part
 * runs the selector over a few records in memory and compares ids.
 */
import { describe, expect, test } from 'vitest'
import { lackingOf } from '../check.ts'
import { select } from '../query.ts'
import { accessProblem, requestsIn } from './requests.ts'
import { type UsrRole, uschema } from './user.ts'
import type { AccessRequest } from './workflow.ts'

/**
 * Each value is exactly as long as its rule demands, three characters or one for the class, so a
 * stricter minimum would fail the cases that expect undefined.
 */
const family = {
  preqStudentName: 'Lee',
  preqStudentClass: '5',
  preqStudentParent: 'Ana',
  preqStudentContact: '555',
}
const employee = { treqTeacherName: 'Asha', treqTeacherId: '7', treqTeacherContact: '555' }

// With both pchk and tchk set, the parent's rules are tried first: the employee's details alone
// still give the student's name as lacking.
test.each<[Partial<AccessRequest>, ReturnType<typeof accessProblem>]>([
  [{ pchk: true, ...family }, undefined],
  [{ pchk: true, ...family, preqStudentName: 'Li' }, { preqStudentName: 'Student Name missing or to short' }],
  [{ pchk: true, tchk: true, ...employee }, { preqStudentName: 'Student Name missing or to short' }],
  [{ pchk: true, tchk: true, ...family }, { treqTeacherName: 'Teacher/Staff Name missing or to short' }],
  [{ tchk: true, ...employee }, undefined],
  [{ schk: true, ...family, preqStudentContact: '' }, { preqStudentContact: 'Contact No missing or too short' }],
  [{ schk: true, pchk: true }, { schk: 'Student cannot be Parent or Teacher. All other options should be No' }],
  [{}, undefined],
  [{ optionType: 'opt1' }, { accessCode: 'Code too short!' }],
  [{ optionType: 'opt2' }, { emailCheck: 'Need to enter MobileNo or EmailID!' }],
  [{ optionType: 'opt2', emailCheck: 'leela' }, { emailCheck: 'mailid wrong' }],
  [
    { optionType: 'opt2', mobileCheck: '+915550012345' },
    { mobileCheck: 'MobileNo wrong. Do not enter country code or prefix with 0' },
  ],
  [{ optionType: 'opt2', mobileCheck: '5550012345' }, undefined],
])('a request for access with %j lacks %j', (request, expected) => {
  expect(accessProblem(request)).toEqual(expected)
})

test.each<[Partial<UsrRole>, string | undefined]>([
  [{}, undefined],
  [{ student: true }, 'studentId'],
  [{ student: true, studentId: 'S1' }, undefined],
  [{ parent: true, parentOf: [] }, 'parentOf'],
  [{ parent: true, parentOf: ['S1'] }, undefined],
  [{ employee: true }, 'employeeId'],
  [{ employee: true, employeeId: 'E1', nurse: true }, undefined],
])('a role of %j lacks %s', (role, field) => {
  // A complete record gives no keys, so the first one is undefined, as those rows expect.
  expect(Object.keys(lackingOf(uschema, role) ?? {})[0]).toBe(field)
})

describe('an inbox', () => {
  const day = (text: string) => new Date(`${text}T00:00:00`)
  // The fourth lies within the dates and has the text, so only its type keeps it out.
  const requests = [
    { id: 1, creationDate: day('2026-05-01'), oreq: 'Is 3+4 (a+) right?' },
    { id: 2, creationDate: day('2026-05-10'), rcom: 'GRADE (A+)' },
    { id: 3, creationDate: day('2026-05-11'), oreq: '(a+)' },
    { id: 4, creationDate: day('2026-05-05'), type: 'studentLeave', oreq: '(a+)' },
  ]
  const found = (...of: Parameters<typeof requestsIn>) => select(requests, requestsIn(...of)).map(each => each.id)

  test('holds what was raised before its end, and texts as they were typed', () => {
    // The start counts and the end doesn't: 1 stands exactly on the start and is found, 3 exactly
    // on the end and isn't.
    expect(found(day('2026-05-01'), day('2026-05-11'))).toEqual([1, 2])
    // As a pattern, "(a+" would be an unclosed group. It also finds "(A+)" in the second, so case
    // doesn't matter.
    expect(found(day('2026-05-01'), day('2026-05-12'), '(a+')).toEqual([1, 2, 3])
    // Read as a pattern, "a." would match "a+" in all three.
    expect(found(day('2026-05-01'), day('2026-05-12'), 'a.')).toEqual([])
  })
})
