import { management } from '../../contract/access.ts'
import { type Classyear, remainingIn } from '../../contract/classes/classyear.ts'
import { dayOf, formatDay } from '../../contract/days.ts'
import { CheckUps } from '../../contract/health/kinds.ts'
import type { CheckUp } from '../../contract/health/records.ts'
import { Employees, Students } from '../../contract/people/kinds.ts'
import { subjectCalled } from '../../contract/people/names.ts'
import type { ContactSchema, Student } from '../../contract/people/student.ts'
import { allClasses } from '../../contract/reports/classChoice.ts'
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
import { type Context, type Handlers, managers, placesOf, Refused, staff } from '../core/rights/access.ts'
import { finds } from '../core/rights/features.ts'
import { needsFor } from '../health/needs.ts'
import { active, classesIn, serial, titleOf } from './shared.ts'

/** The same report for each class that is asked for. All of them are for the management only. */
function eachClass({ is, store, classOf }: Context, cls: string, title: string, report: (of: Classyear) => Content) {
  if (cls === allClasses && !is(management)) throw new Refused()
  const classes = cls === allClasses ? active(classesIn(store)) : [classOf(cls, 'staff')]
  if (!classes.length) return markupOf(paragraph('The school has no active class or group.'))
  return markupOf(classes.map(aClass => [heading(`${title}: ${titleOf(aClass)}`), report(aClass)]))
}

type Member = Student & { rollNo?: string }

const membersOf = (store: Records, aClass: Classyear): Member[] =>
  remainingIn(aClass, aClass.studentList).flatMap(({ _id, rollNo }) => {
    const student = store.get(Students, _id)
    return student ? { ...student, rollNo } : []
  })

const member: Column<Member>[] = [
  ['Roll No', each => each.rollNo],
  ['Student Id', each => each.studentID],
  ['Student Name', each => each.studentName],
]

const subjectsOf = ({ subList = [] }: Classyear, teacherID: string) =>
  subList.filter(each => each.teacherId === teacherID).map(subjectCalled)

const nobody = 'There are no students in it.'

/** Of each student what the last day found. */
function latestCheckUps(store: Records) {
  const latest = new Map<string, CheckUp>()
  for (const each of store.find(CheckUps, {}, { sort: { observationDate: 1, creationDate: 1 } })) {
    const before = latest.get(each.studentID)
    const isSameDay = before && dayOf(before.observationDate) === dayOf(each.observationDate)
    latest.set(each.studentID, { ...(isSameDay && before), ...each })
  }
  return latest
}

export const methods: Handlers = {
  clsStudentlist: staff((context, { cls }) => {
    if (!finds(context, 'studentContacts')) throw new Refused()
    const ofContacts = (cell: (contact: ContactSchema) => Content) => (student: Member) =>
      context.is(management) || placesOf(context, student._id).length
        ? lines(student.contact?.map(cell) ?? [])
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
        remainingIn(aClass, aClass.classTeacher).map(place => ({
          ...place,
          employee: context.store.get(Employees, place._id),
        })),
        [
          serial,
          ['Employee Id', each => each.teacherID],
          ['Employee Name', each => each.teacherName],
          ['Role', each => each.headTeacher],
          ['Subjects', each => lines(subjectsOf(aClass, each.teacherID))],
          ['Mobile No', each => each.employee?.mobileNo],
          ['Mail Id', each => each.employee?.mailID],
        ],
        'Nobody works with it.',
      ),
    ),
  ),

  clsStudentHealth: managers((context, { cls }) => {
    const latest = latestCheckUps(context.store)
    const observed = (title: string, cell: (checkUp: CheckUp) => Content): Column<Member> => [
      title,
      ({ _id }) => latest.has(_id) && cell(latest.get(_id)!),
    ]
    const columns: Column<Member>[] = [
      ...member,
      ['Blood Group', each => each.bg],
      ['Special Needs', each => needsFor(context, each).any && 'Yes'],
      ['Allergy/Condition', each => needsFor(context, each).details],
      observed('Last Check-up', each => unbroken(formatDay(each.observationDate))),
      observed('Height (cm)', each => each.hgt),
      observed('Weight (kg)', each => each.wgt),
      observed('Vision (L)', each => each.visionL),
      observed('Vision (R)', each => each.visionR),
      observed('Dental', each => each.dental),
      observed("Doctor's note", each => each.drnote),
    ]
    return eachClass(context, cls, 'Health', aClass => table(membersOf(context.store, aClass), columns, nobody))
  }),
}
