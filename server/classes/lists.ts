/*
 * Fills in the lists of a class that a form has changed, with names and ids from the school's
 * records. Each list goes through completed, which refuses doubles and unknown entries and lays
 * the facts over what was sent. Students and teachers are also checked against their time at the
 * school, and a student who enters is checked against other classes. The roll is then worked out
 * from the old one, and the filled seats are counted from the result. Lists that didn't change are
 * left out of the answer.
 */
import { type Classyear, isRoute } from '../../contract/classes/classyear.ts'
import { hasLeft, seatsFilled } from '../../contract/classes/stays.ts'
import { dateOf, today } from '../../contract/days.ts'
import type { Meant } from '../../contract/meant.ts'
import { Employees, Students } from '../../contract/people/kinds.ts'
import { subjectCalled } from '../../contract/people/names.ts'
import { Terms } from '../../contract/results/kinds.ts'
import { Subjects } from '../../contract/setup/kinds.ts'
import { homeOf } from '../../contract/transport/busStops.ts'
import { type Context, wrong } from '../core/rights/access.ts'
import { namesOfEmployee, namesOfStudent } from '../people/names.ts'
import { assertMayJoin } from './joining.ts'
import { assertAtSchool } from './members/lines.ts'
import { closedOn, firstDay, rollAfter, tidied } from './members/stays.ts'

/**
 * A list as a form sends it, with what the school's records say of each entry. An entry that was there before stays when
 * its record is gone.
 */
function completed<T>(
  list: T[],
  before: T[] | undefined,
  key: keyof T,
  told: (entry: T, known: T | undefined) => Partial<T> | undefined,
) {
  const known = new Map(before?.map(entry => [entry[key], entry]))
  const met = new Set<unknown>()
  return list.map(entry => {
    const code = entry[key]
    if (met.has(code)) throw wrong(`${code} is in the list twice.`)
    met.add(code)
    const facts = told(entry, known.get(code))
    if (!facts && !known.has(code)) throw wrong(`${code ?? 'An entry without a choice'} is not in the school's list.`)
    // What the records say wins over what the form sent. When the record is gone, the former entry
    // wins instead, so the form can't alter what it held.
    return facts ? { ...entry, ...facts } : { ...entry, ...known.get(code) }
  })
}

/** What the records say of the lists that a form writes. */
export function listsOf(context: Context, aClass: Classyear, before?: Classyear, meant?: Meant): Partial<Classyear> {
  const { everything } = context
  const { schoolID, studentList = [], classTeacher = [], subList = [], termList = [] } = aClass
  const students = () =>
    completed(studentList, before?.studentList, 'studentID', (line, known) => {
      const student = everything.get(Students, `${schoolID}-${line.studentID}`)
      assertAtSchool(student, line, known)
      const stop = aClass.busStop?.find(({ code }) => code === line.bstop)
      // Without a stop the name is cleared. A code that isn't among the stops of this route keeps
      // the name that came with the line.
      const stopName = line.bstop ? (stop?.stopName ?? line.stopName) : undefined
      const rides = isRoute(aClass) && { stopName, loc: homeOf(student) }
      const doj = line.doj ?? firstDay(aClass, student ?? {})
      // Only who is new, or comes back after leaving, is checked. Otherwise saving any other
      // change to the roll could be refused because of a pupil who has long been in it.
      if (student && !line.dol && (!known || hasLeft(known))) assertMayJoin(everything, aClass, student, doj)
      return student && { ...namesOfStudent(student), doj, ...rides }
    })
  const employees = () =>
    completed(classTeacher, before?.classTeacher, 'teacherID', (line, known) => {
      const employee = everything.get(Employees, `${schoolID}-${line.teacherID}`)
      assertAtSchool(employee, line, known)
      return employee && { ...namesOfEmployee(employee), doj: line.doj ?? dateOf(today()) }
    })
  const subjects = () =>
    completed(subList, before?.subList, 'subId', ({ subId: code }) => {
      const subject = everything.first(Subjects, { schoolID, code })
      return subject && { _id: subject._id, subject: subjectCalled(subject) }
    })
  const terms = () =>
    completed(termList, before?.termList, 'termId', ({ termId: code }) => {
      const term = everything.first(Terms, { schoolID, code })
      return term && { _id: term._id, desc: term.desc ?? code }
    })
  // Lists are compared by identity, not by content: an equal copy counts as new. A list that was
  // removed counts as new too, and is written as an empty one.
  const isNew = (list: keyof Classyear) => aClass[list] !== before?.[list]
  const roll = isNew('studentList') && {
    studentList: rollAfter(context, aClass, students(), before?.studentList, meant),
  }
  // The seats are counted only along with a new roll. A key that is missing here means that the
  // list is as before, not that it is empty.
  return {
    closedOn: closedOn(aClass, before),
    ...(roll && { ...roll, currFilledSeat: seatsFilled(roll) }),
    ...(isNew('classTeacher') && { classTeacher: employees().flatMap(line => tidied(line) ?? []) }),
    ...(isNew('subList') && { subList: subjects() }),
    ...(isNew('termList') && { termList: terms() }),
  }
}
