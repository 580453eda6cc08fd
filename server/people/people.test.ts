/*
 * Checks how much of one student’s record studentFor leaves to a parent, a teacher and the
 * principal. A bare context is built from role flags and school options, the student is run
 * through it, and the result is boiled down to four figures for the table to compare.
 */
import { expect, test } from 'vitest'
import { rolesOf } from '../../contract/access.ts'
import type { UsrRole } from '../../contract/accounts/user.ts'
import type { Student } from '../../contract/people/student.ts'
import type { School } from '../../contract/setup/school.ts'
import type { Context } from '../core/access.ts'
import { studentFor } from './people.ts'

/**
 * The class with showHide is there for the parent’s row, which counts 1 class where the others
 * count 2.
 */
const student = {
  _id: 'GRN-1',
  schoolID: 'GRN',
  studentName: 'Diya',
  studentMobileNo: '1',
  contact: [{ name: 'Deepa', mobileNo: '2', mailID: 'deepa@example' }],
  currClasses: [{ cls: '2-A' }, { cls: 'Reading help', showHide: true }],
  idWithAccess: [{ userId: 'u', username: 'deepa', type: 'parent' }],
} as Student

const seenBy = (flags: Partial<UsrRole>, school: Partial<School> = {}) => {
  const role = { ...flags, schoolId: 'GRN', alist: { addInfo: { stdlistKey: flags.parent ? ['GRN-1'] : [] } } }
  const asker = { userId: 'u', role, roles: rolesOf(flags) }
  // Whatever is looked up in this store, the answer is the school’s options, so a row’s third
  // entry is all that studentFor can learn from it.
  const { contact, currClasses, studentMobileNo, idWithAccess } = studentFor({
    asker,
    store: { get: () => school },
  } as unknown as Context)(student)
  return {
    numbers: [studentMobileNo, contact![0]!.mobileNo].filter(Boolean).length,
    mail: contact![0]!.mailID,
    classes: currClasses!.length,
    accounts: !!idWithAccess,
  }
}
const mail = 'deepa@example'

test.each([
  ['a parent', { parent: true }, {}, { numbers: 2, mail, classes: 1, accounts: false }],
  ['a teacher', { teacher: true }, {}, { numbers: 0, mail, classes: 2, accounts: false }],
  [
    'a teacher whom the school lets',
    { teacher: true },
    { optSklTeachNoInfo: true },
    { numbers: 2, mail, classes: 2, accounts: false },
  ],
  ['the principal', { admin: true }, {}, { numbers: 2, mail, classes: 2, accounts: true }],
])('%s sees of a student what is for them', (_, flags, school, seen) => {
  expect(seenBy(flags, school)).toEqual(seen)
})
