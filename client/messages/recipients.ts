/*
 * Turns records from the caches into choices for a form, each with an id as value, a name and a
 * longer label. `recipientsFor` picks the function for an audience and calls it, so no list is
 * kept here and each call reads caches and state anew. An audience without an entry gives an empty
 * list.
 */
import type { Classyear as ClassRecord } from '../../contract/classes/classyear.ts'
import { className } from '../../contract/classes/names.ts'
import { presentIn, servingIn } from '../../contract/classes/stays.ts'
import { runningFirst } from '../../contract/classes/years.ts'
import { studentCalled } from '../../contract/people/names.ts'
import { withOtherYear } from '../../contract/words.ts'
import { school } from '../core/person/session.ts'
import { state } from '../core/person/state.ts'
import { chkdtgt } from '../core/school/helpers.ts'
import { Classyear, Teacher } from '../core/service/caches.ts'
import type { Recipient } from './compose.ts'

/** For whom a message can be, as the caches know them now. */

const classRecipient = (of: ClassRecord): Recipient => ({
  value: of._id,
  name: withOtherYear(className(of), of, school()?.currYear),
  label: `${[of.class1, of.section].filter(Boolean).join(' ')} - ${of.classDescription ?? ''} (${of.year ?? ''})`,
})

export function classes() {
  const active = Classyear.find({ schoolID: state.school, status: true }, { sort: { class1: 1, section: 1 } })
  return runningFirst(active, school()?.currYear).map(classRecipient)
}

/**
 * The defaults keep a missing id, name or roll number from showing up as "undefined" in the texts.
 */
const studentsOf = (classId: string | undefined) =>
  presentIn(Classyear.findOne(classId))
    .filter(each => chkdtgt(each.dol, each.doj))
    .map(({ studentID = '', studentName = '', rollNo = '' }) => ({
      value: studentID,
      name: `${studentCalled({ studentName, studentID })} (${studentID})`,
      label: `${studentCalled({ studentName, studentID })}(Student Id:${studentID} Roll No:${rollNo})`,
    }))

const teachersOf = (classId: string | undefined) =>
  servingIn(Classyear.findOne(classId))
    .filter(each => chkdtgt(each.dol, each.doj))
    .map(({ teacherID, teacherName }) => ({
      value: teacherID,
      name: `${teacherName} (${teacherID})`,
      label: `${teacherName} (${teacherID})`,
    }))

/**
 * The value is `teacherID`, as in `teachersOf`, so both lists know an employee by the same id.
 * Only the label shows `_id`.
 */
const employees = () =>
  Teacher.find({ schoolID: state.school, status: true }, { sort: { teacherName: 1 } }).map(
    ({ _id, teacherID, teacherName }) => ({
      value: teacherID,
      name: `${teacherName} (${teacherID})`,
      label: `${teacherName} (${_id})`,
    }),
  )

/**
 * All are called with the picked class, but only 'Admin3' uses it; 'Class', 'Student' and
 * 'Teacher' go by the class in context.
 */
const lists: Record<string, (picked: string | undefined) => Recipient[]> = {
  // A class that isn't in the cache gives an empty list, where a plain `map` would leave an
  // undefined in it.
  Class: () => [Classyear.findOne(state.class)].flatMap(of => (of ? classRecipient(of) : [])),
  Student: () => studentsOf(state.class),
  Teacher: () => teachersOf(state.class),
  Admin1: classes,
  Admin2: employees,
  Admin3: studentsOf,
}

/** All for whom a message to this audience can be. Students of the school are offered class by class. */
export const recipientsFor = (audience: string, pickedClass?: string) => lists[audience]?.(pickedClass) ?? []
