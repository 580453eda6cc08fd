/*
 * Builds three reports on a class or on all active ones: its students, its teachers and the health
 * of its students. Each handler prepares what its columns need and hands `eachClass` a function
 * that makes the table for one class. `eachClass` settles which classes the asker gets and puts a
 * heading above each table. The student reports start from the class's own lines, joined with the
 * student records by `membersOf`.
 */
import { management } from '../../contract/access.ts'
import type { Classyear } from '../../contract/classes/classyear.ts'
import { roleIn } from '../../contract/classes/names.ts'
import { remainingIn } from '../../contract/classes/stays.ts'
import { fromWhen } from '../../contract/classes/years.ts'
import { dayOf, formatDay } from '../../contract/days.ts'
import { CheckUps } from '../../contract/health/kinds.ts'
import { contactsOf } from '../../contract/people/contacts.ts'
import { Employees, Students } from '../../contract/people/kinds.ts'
import { subjectCalled } from '../../contract/people/names.ts'
import type { ContactSchema, Student } from '../../contract/people/student.ts'
import { allClasses } from '../../contract/reports/classChoice.ts'
import { groupBy } from '../../contract/sums.ts'
import { withheld } from '../../contract/words.ts'
import {
  type Column,
  type Content,
  heading,
  lines,
  markupOf,
  paragraph,
  table,
  unbroken,
} from '../core/outgoing/markup.ts'
import type { Records } from '../core/records/records.ts'
import { type Context, type Handlers, managers, Refused, sharedClassesOf, staff } from '../core/rights/access.ts'
import { finds } from '../core/rights/features.ts'
import { needsFor } from '../health/needs.ts'
import { active, classesIn, serial, titleOf } from './shared.ts'

/** The same report for each class that is asked for. All of them are for the management only. */
function eachClass({ is, store, classOf }: Context, cls: string, title: string, report: (of: Classyear) => Content) {
  // The handlers for staff come through here too, so the choice of all classes needs this check of
  // its own.
  if (cls === allClasses && !is(management)) throw new Refused()
  // Ended classes are left out only when all are asked for. A single class is looked up by
  // `classOf` and reported on even after it has closed.
  const classes = cls === allClasses ? active(classesIn(store)) : [classOf(cls, 'staff')]
  if (!classes.length) return markupOf(paragraph('The school has no active class or group.'))
  return markupOf(classes.map(aClass => [heading(`${title}: ${titleOf(aClass)}`), report(aClass)]))
}

/**
 * A student record with what belongs to the place in one class: the roll number and the text
 * saying from when.
 */
type Member = Student & { rollNo?: string; from?: string }

/**
 * Starts from the lines that `remainingIn` keeps, so the class decides who is listed and in what
 * order. A line whose student record no longer exists is dropped instead of giving an empty row.
 */
const membersOf = (store: Records, aClass: Classyear): Member[] =>
  remainingIn(aClass, aClass.studentList).flatMap(line => {
    const student = store.get(Students, line._id)
    // The line's values come after the spread, so the roll number is the one in this class,
    // whatever the student record holds.
    return student ? { ...student, rollNo: line.rollNo, from: fromWhen(line.doj) } : []
  })

/**
 * Shared by the list of students and the health report. A start day, where there is one, stands on
 * a second line below the name.
 */
const member: Column<Member>[] = [
  ['Roll No', each => each.rollNo],
  ['Student Id', each => each.studentID],
  ['Student Name', each => lines([each.studentName, each.from].filter(Boolean))],
]

/**
 * Goes by the teacher's number in the subject lines. A class without subjects gives an empty list,
 * and so an empty cell.
 */
const subjectsOf = ({ subList = [] }: Classyear, teacherID: string) =>
  subList.filter(each => each.teacherId === teacherID).map(subjectCalled)

const nobody = 'There are no students in it.'

export const methods: Handlers = {
  clsStudentlist: staff((context, { cls }) => {
    // Beyond being staff, the asker needs the feature `studentContacts`; without it the whole
    // report is refused, not just the contact columns.
    if (!finds(context, 'studentContacts')) throw new Refused()
    // Wraps a contact column so that the decision is made anew for each student. Outside the
    // management, a student with whom `sharedClassesOf` finds no class shows the `withheld` text,
    // while the other columns stay filled.
    const ofContacts = (cell: (contact: ContactSchema) => Content) => (student: Member) =>
      context.is(management) || sharedClassesOf(context, student._id).length
        ? lines(contactsOf(student).map(cell))
        : withheld
    const columns: Column<Member>[] = [
      serial,
      ...member,
      ['Admission No', each => each.admissionNo],
      ['Gender', each => each.gender],
      ['Contact', ofContacts(each => unbroken(each.name))],
      ['Mobile No', ofContacts(each => each.mobileNo)],
    ]
    return eachClass(context, cls, 'Students', aClass => table(membersOf(context.store, aClass), columns, nobody))
  }),

  clsTeacherlist: staff((context, { cls }) =>
    eachClass(context, cls, 'Teachers', aClass =>
      table(
        remainingIn(aClass, aClass.classTeacher).map(post => ({
          ...post,
          employee: context.store.get(Employees, post._id),
        })),
        [
          serial,
          ['Employee Id', each => each.teacherID],
          ['Employee Name', each => each.teacherName],
          ['Role', each => roleIn(aClass, each)],
          ['Subjects', each => lines(subjectsOf(aClass, each.teacherID))],
          ['Mobile No', each => each.employee?.mobileNo],
          ['Mail Id', each => each.employee?.mailID],
        ],
        'Nobody works with it.',
      ),
    ),
  ),

  clsStudentHealth: managers((context, { cls }) => {
    // The order is what the columns below rely on: the first check-up of a student is the latest.
    // Two on the same day are told apart by when they were entered.
    const latestFirst = { sort: { observationDate: -1, creationDate: -1 } } as const
    // One read serves all students and classes of the report, instead of a search for each cell.
    const checkUps = groupBy(context.store.find(CheckUps, {}, latestFirst), each => each.studentID)
    // Most check-ups look at one thing, and leave standing what earlier ones found of the rest.
    const observed = (
      title: string,
      field: 'hgt' | 'wgt' | 'visionL' | 'visionR' | 'dental' | 'drnote',
    ): Column<Member> => [
      title,
      ({ _id }) => {
        // A student without check-ups gives `last` as undefined, and the cell stays empty.
        const [last, ...earlier] = checkUps.get(_id) ?? []
        // Takes the newest check-up that holds the field. Only undefined, null and the empty text
        // are passed over, so a measured 0 counts as a finding.
        const found = [last, ...earlier].find(each => (each?.[field] ?? '') !== '')
        if (!last || !found) return
        // The day is added only if the value is older than the last check-up. With nothing for the
        // left eye today and 0.8 yesterday, the cell shows 0.8 and yesterday's date in brackets.
        const since = dayOf(found.observationDate) !== dayOf(last.observationDate)
        return since ? `${found[field]} (${formatDay(found.observationDate)})` : found[field]
      },
    ]
    const columns: Column<Member>[] = [
      ...member,
      ['Blood Group', each => each.bg],
      ['Special Needs', each => needsFor(context, each).any && 'Yes'],
      ['Allergy/Condition', each => needsFor(context, each).details],
      ['Last Check-up', ({ _id }) => unbroken(formatDay(checkUps.get(_id)?.[0]?.observationDate))],
      observed('Height (cm)', 'hgt'),
      observed('Weight (kg)', 'wgt'),
      observed('Vision (L)', 'visionL'),
      observed('Vision (R)', 'visionR'),
      observed('Dental', 'dental'),
      observed("Doctor's note", 'drnote'),
    ]
    return eachClass(context, cls, 'Health', aClass => table(membersOf(context.store, aClass), columns, nobody))
  }),
}
