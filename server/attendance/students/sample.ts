/*
 * Fills a sample school with roll calls, absence notes and leave requests. For each active main
 * class with students, leave for today is asked for first, as today's roll call has to mark those
 * children away; the past weeks, today's roll and the requests of families that sign in follow.
 * Days are given as offsets from today, and what varies is drawn from the sample's own chance.
 */
import { RoleRecords } from '../../../contract/accounts/kinds.ts'
import { AbsenceNotes, AttendanceDays, StudentLeaves } from '../../../contract/attendance/kinds.ts'
import type { StudentLeaveRequest } from '../../../contract/attendance/leave.ts'
import { type ClassAbsenceDay, marked } from '../../../contract/attendance/records.ts'
import type { Classyear } from '../../../contract/classes/classyear.ts'
import { Classes } from '../../../contract/classes/kinds.ts'
import { dayOf, weekdayOf } from '../../../contract/days.ts'
import { Students } from '../../../contract/people/kinds.ts'
import type { Sample } from '../../sample/sample.ts'
import { absenceNote } from './taking.ts'

const notes = ['Fever', 'Family function', 'Travelling', 'Doctor’s appointment', 'Not feeling well']

/** Of the three children whose mother can sign in, one is often away and one never. */
const habits: Record<string, number> = { 'Rohan Krishnan': 0.5, 'Diya Krishnan': 0 }

/** Six weeks of attendance in every main class, today's in some, and leave asked for. */
export default function studentAttendance(sample: Sample) {
  // The school goes before each id because the ids in the class lists have that form, and
  // families.has(id) compares the whole string.
  const families = new Set(
    sample
      .all(RoleRecords)
      .flatMap(({ schoolId, parentOf = [], studentId = [] }) =>
        parentOf.concat(studentId).map(id => `${schoolId}-${id}`),
      ),
  )
  for (const aClass of sample.all(Classes).filter(each => each.typeOfClass === 'Main' && each.status)) {
    const ids = (aClass.studentList ?? []).map(student => student._id!)
    if (!ids.length) continue
    const others = ids.filter(id => !families.has(id))
    const onLeave = sample.some(others, 2)
    for (const id of onLeave) askForToday(sample, aClass, id)
    takeSixWeeks(sample, aClass, ids)
    // The classes of those who sign in are left for them to try.
    if (others.length === ids.length) take(sample, aClass, ids, 0, 'All Day', onLeave)
    for (const id of ids.filter(id => families.has(id))) askBeforeAndAfter(sample, aClass, id)
  }
}

function takeSixWeeks(sample: Sample, aClass: Classyear, students: string[]) {
  const { day, chance } = sample
  // Offset 0 is left to the caller, who decides class by class whether today's roll is taken. Of
  // the 42 days 30 fall on weekdays, less the few that are forgotten.
  for (let offset = -42; offset < 0; offset++) {
    const weekday = weekdayOf(day(offset))
    const isForgotten = chance() < 0.03
    if ([0, 6].includes(weekday) || isForgotten) continue
    take(sample, aClass, students, offset, 'All Day')
    // Some classes call the roll again after Wednesday's games.
    if (weekday === 3 && aClass.section === 'B') take(sample, aClass, students, offset, 'Second Half')
  }
}

function take(
  sample: Sample,
  aClass: Classyear,
  students: string[],
  offset: number,
  subject: string,
  onLeave: string[] = [],
) {
  const { day, at, chance, get, add } = sample
  const date = day(offset)
  // Mondays and Fridays are missed more often.
  const usual = [1, 5].includes(weekdayOf(date)) ? 0.09 : 0.05
  // The id is made of class, subject and day, so the second roll of a Wednesday gets a record of
  // its own beside the one for All Day.
  const taken: ClassAbsenceDay = {
    _id: `${aClass._id}-${subject}-${dayOf(date)}`,
    type: 'Absence',
    schoolId: aClass.schoolID!,
    classId: aClass._id,
    createdDt: date,
    takenAt: at(offset, '08:15'),
    subject,
    classType: 'Classroom',
    marks: students.map(_id => {
      const hasAsked = onLeave.includes(_id)
      // With ?? a habit of 0 holds instead of falling back to usual: chance() < 0 is false, so
      // that child is away only if leave was asked for.
      const absent = hasAsked || chance() < (habits[get(Students, _id).studentName!] ?? usual)
      const checkedN = hasAsked || (absent && chance() < 0.5)
      return marked(_id, !absent, checkedN)
    }),
  }
  add(AttendanceDays, taken)
  // The same ids come from noteAbsences when a roll is corrected, so it finds these notes and can
  // take them back.
  for (const { _id, checked } of taken.marks) if (!checked) add(AbsenceNotes, absenceNote(taken, _id))
}

type Told = Pick<StudentLeaveRequest, 'leaveStartDate' | 'leaveEndDate' | 'leaveNote' | 'creationDate'> &
  Partial<StudentLeaveRequest>

/**
 * What is told comes last and wins over the defaults: a request is 'applied' unless acknowledged
 * is spread into it.
 */
const ask = ({ add }: Sample, aClass: Classyear, student: string, when: string, told: Told) =>
  add(StudentLeaves, {
    _id: `${student}-leave-${when}`,
    type: 'studentLeave',
    schoolID: aClass.schoolID!,
    studentID: student,
    selectClass: [aClass._id],
    cls: aClass._id,
    leaveStatus: 'applied',
    ...told,
  })

const acknowledged = { leaveStatus: 'approved', ackNote: 'Noted. Please catch up on the lessons.' } as const

function askForToday(sample: Sample, aClass: Classyear, student: string) {
  const { day, at, chance, pick } = sample
  // Leave ends today, tomorrow or the day after, as the floor gives 0, 1 or 2. Where the second
  // draw fails, false is spread, which adds nothing, and the request stays 'applied'.
  ask(sample, aClass, student, 'today', {
    leaveStartDate: day(0),
    leaveEndDate: day(Math.floor(chance() * 3)),
    leaveNote: pick(notes),
    creationDate: at(-1),
    ...(chance() < 0.5 && acknowledged),
  })
}

/** The families that sign in find one request that was approved, and one that waits. */
function askBeforeAndAfter(sample: Sample, aClass: Classyear, student: string) {
  const { day, at, get } = sample
  // Needs a second contact with a name; without a second contact this throws.
  const commentedBy = get(Students, student).contact![1]!.name!
  const nextMorning = at(-24, '08:00')
  ask(sample, aClass, student, 'before', {
    leaveStartDate: day(-24),
    leaveEndDate: day(-23),
    leaveNote: 'Fever',
    creationDate: at(-25),
    comment: [{ commentedBy, comment: 'The doctor says two days of rest.', commentDateTime: nextMorning }],
    ...acknowledged,
  })
  ask(sample, aClass, student, 'after', {
    leaveStartDate: day(9),
    leaveEndDate: day(11),
    leaveNote: 'Family function',
    creationDate: at(-2),
  })
}
