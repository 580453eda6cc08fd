/*
 * Creates student records, clears what refers to one that is going, and sets which students a
 * subscriber receives. A new record goes through the objection and the numbering before it is
 * stored. Subscriptions are narrowed by the selector, often built from a student or class resolved
 * through the caller's context, and for the wider lists by a choice of fields.
 */
import { schoolside, staff } from '../../contract/access.ts'
import { RoleRecords } from '../../contract/accounts/kinds.ts'
import { Students } from '../../contract/people/kinds.ts'
import { type NewStudent, objectionToStudent } from '../../contract/people/office.ts'
import type { Student } from '../../contract/people/student.ts'
import type { Selector } from '../../contract/query.ts'
import { rebuildRoleList } from '../accounts/roleLists.ts'
import { changeMembership } from '../classes/members/membership.ts'
import type { Records } from '../core/records/records.ts'
import { type Handlers, only, signedIn } from '../core/rights/access.ts'
import { type Publishers, records } from '../core/wire/live.ts'
import { identified } from './contacts.ts'
import { newRecordId } from './numbers.ts'
import { forgetSibling } from './siblings.ts'
import { basic } from './studentRules.ts'

export function addStudent(store: Records, student: NewStudent) {
  const { schoolID, studentID } = student
  const objection = objectionToStudent(student, who => store.first(Students, who))
  const _id = newRecordId(store, 'Student', schoolID, studentID, objection)
  // The spread comes first, so the new id, the identified contact and the empty class lists win
  // over fields of the same name in what was sent. A student therefore starts in no class.
  return store.put(Students, {
    ...student,
    _id,
    contact: identified(student.contact),
    currClasses: [],
    oldClasses: [],
  })
}

export const methods: Handlers = {
  insStudent: only(['admin'])(({ store }, student) => void addStudent(store, student)),
}

/** By which an office finds a student among thousands. */
const short = [
  'schoolID',
  'studentID',
  'admissionNo',
  'otherID',
  'studentName',
  'status',
  'currClasses.cls',
  'currClasses.year',
] as const

export const publications: Publishers = {
  studentshortlist: only(schoolside)(() => [records(Students, {}, { fields: short })]),
  student1: signedIn(({ is, studentOf }, id) => [records(Students, { _id: is(schoolside) ? id : studentOf(id)._id })]),
  studentsbasic: signedIn(({ is, classOf }, classId) => [
    classId === 'ALL' && is(staff)
      ? records(Students, {}, { fields: ['schoolID', 'studentID', 'studentName'] })
      : records(Students, { 'currClasses.classId': classOf(classId)._id }, { fields: basic }),
  ]),
  studentone: signedIn(({ studentOf }, id) => [records(Students, { _id: studentOf(id)._id })]),
  studentother: signedIn(({ studentOf }, id, msgType) => {
    // `studentID` holds the record's `_id` here, not the number that it holds in `Students`.
    const selector: Selector = { studentID: studentOf(id)._id, msgType }
    return [records('StudentOther', selector)]
  }),
  studentotherS: signedIn((_, _id) => [records('StudentOther', { _id })]),
}

/** The number of a deleted record may be given again: the next student's is not this family's. */
export function forgetStudent(store: Records, student: Student) {
  // Both keys are needed: roles refer to the student by number within a school, the lists by the
  // record's `_id`.
  const { _id, schoolID, studentID } = student
  // A parent may have several children, so only this number is taken out: without 12, [12, 15]
  // becomes [15].
  for (const role of store.find(RoleRecords, { schoolId: schoolID, parentOf: studentID }))
    store.update(RoleRecords, role._id, { set: { parentOf: role.parentOf!.filter(id => id !== studentID) } })
  for (const role of store.find(RoleRecords, { schoolId: schoolID, studentId: studentID }))
    store.update(RoleRecords, role._id, { unset: ['studentId'] })
  forgetSibling(store, student)
  changeMembership(store, rolls => rolls.strike(student))
  // Comes last, so that the lists are rebuilt after the role links and the class rolls have
  // changed.
  for (const role of store.find(RoleRecords, { schoolId: schoolID, 'alist.addInfo.stdlistKey': _id }))
    rebuildRoleList(store, role)
}
