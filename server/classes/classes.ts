import { management, teaching } from '../../contract/access.ts'
import { type Classyear, isRoute, type RollLine } from '../../contract/classes/classyear.ts'
import { Classes } from '../../contract/classes/kinds.ts'
import { className } from '../../contract/classes/names.ts'
import { isOverBy, leadsClass, presentIn, servingIn } from '../../contract/classes/stays.ts'
import { addDays } from '../../contract/days.ts'
import { infirmary } from '../../contract/health/roles.ts'
import type { Meant } from '../../contract/meant.ts'
import { Employees, Students } from '../../contract/people/kinds.ts'
import { studentCalled, studentsCalled } from '../../contract/people/names.ts'
import type { Student } from '../../contract/people/student.ts'
import { Schools } from '../../contract/setup/kinds.ts'
import { familyOf, holdersOf, notify, usersOfEmployee } from '../core/outgoing/notify.ts'
import type { Records } from '../core/records/records.ts'
import { admin, type Context, granted, type Handlers, isOwn, only, signedIn, wrong } from '../core/rights/access.ts'
import { signatureOf } from '../core/rights/writer.ts'
import { type Publishers, records } from '../core/wire/live.ts'
import { tellOthers } from '../people/telling.ts'
import { assertMayJoin } from './joining.ts'
import { changeMembership } from './members/membership.ts'
import { firstDay, isAway, isToCome } from './members/stays.ts'

const teachers = only(teaching)

/** A role in a class opens its students' records, so a teacher who merely teaches there gives none away. */
export const leads = ({ is, asker }: Context, aClass: Classyear) =>
  is(management) || leadsClass(aClass, asker.role?.alist?.addInfo?.empIdf)

/** What a class has answered is deleted by its writer, and by those who lead the class. */
export function assertMayDelete(context: Context, classId: string, writer: string | undefined, isAnswered: boolean) {
  if (!isAnswered || !context.asker.userId || context.is(management) || isOwn(context, writer)) return
  if (!leads(context, context.classOf(classId)))
    throw wrong('Students have answered this. Only its writer, the class teacher or the management can delete it.')
}

/**
 * Whoever merely teaches there may take the wrong child off the class or the school: those hear of it who can put it right, and the
 * parents, for whom the class is shut from then on.
 */
export function tellOfStriking(
  { everything: store, asker, is }: Context,
  student: Student,
  classId: string | undefined,
  did: (child: string) => string,
) {
  if (is(management)) return
  const aClass = store.get(Classes, classId)
  const leading = servingIn(aClass).filter(each => leadsClass(aClass!, each._id))
  const concerned = [
    ...holdersOf(store, student.schoolID, ['admin']),
    ...leading.flatMap(each => usersOfEmployee(store, each._id)),
    ...familyOf(store, student._id, 'parent'),
  ]
  const by = signatureOf(store, asker.userId!)
  const text = (child: string) => `${by} has ${did(child)}. If that is not right, please tell the school’s office.`
  tellOthers(store, student, concerned, text)
}

export function takeOff(context: Context, student: Student, aClass: Classyear, meant: Meant | undefined) {
  const of = className(aClass)
  if (!changeMembership(context.store, rolls => rolls.takeOff(aClass._id, student._id, meant)))
    throw wrong(`${studentCalled(student)} is not in ${of}.`)
  tellOfStriking(context, student, aClass._id, child => `taken ${child} off ${of}`)
}

/** Their records stay shut to the class until the office confirms the places. */
export function askToConfirm(store: Records, aClass: Classyear, before: Classyear | undefined) {
  const { _id, schoolID: schoolId = '' } = aClass
  const known = new Set(before && presentIn(before).flatMap(each => (each.enteredBy ? each._id : [])))
  const entered = presentIn(aClass).filter(each => each.enteredBy && !known.has(each._id))
  if (!entered.length) return
  const by = store.get(Employees, entered[0]!.enteredBy)?.teacherName ?? 'A member of the staff'
  notify(store, holdersOf(store, schoolId, ['admin']), {
    schoolId,
    text: `${by} has added ${studentsCalled(entered)} to ${className(aClass)}. Please press “Confirm” under “Class Students”: until then their records stay shut there.`,
    opens: { page: 'classStudents', class: _id },
  })
}

/**
 * Buses and groups are copied for the next year in spring. Whether somebody who gets another stop then, or gives up the bus, does so
 * for that year too is the office's to say.
 */
export function tellOfNextPlaces(store: Records, aClass: Classyear, before: Classyear | undefined) {
  const { schoolID: schoolId = '', typeOfClass, class1, year, studentList = [] } = aClass
  if (!before || typeOfClass === 'Main' || studentList === before.studentList) return
  const now = new Map(studentList.map(line => [line._id, line]))
  // Any bus takes the place of another; a group stands for itself.
  const series = isRoute(aClass) ? { typeOfClass } : { typeOfClass, class1 }
  for (const next of store.find(Classes, { schoolID: schoolId, ...series, status: true, year: { $gt: year } })) {
    const places = new Map(next.studentList?.map(line => [line._id, line]))
    const unlike = presentIn(before).filter(was => {
      const [is, place] = [now.get(was._id), places.get(was._id)]
      if (!place || !isToCome(place) || !store.get(Students, was._id)?.status) return false
      const isGivenUp = (line: RollLine) => isOverBy(line, addDays(place.doj!, -1))
      return !is || is.bstop !== was.bstop || (isGivenUp(is) && !isGivenUp(was))
    })
    if (!unlike.length) continue
    const [here, there] = [aClass, next].map(each => `${className(each)} (${each.year})`)
    notify(store, holdersOf(store, schoolId, [isRoute(aClass) ? 'gpsadmin' : 'admin']), {
      schoolId,
      text: `What has changed in ${here} for ${studentsCalled(unlike)} doesn’t reach ${there}. Please change it there as well if it holds for next year.`,
      opens: { page: 'group', record: next._id },
    })
  }
}

function ledClass(context: Context, classId: string) {
  const aClass = context.classOf(classId, 'staff')
  return granted(leads(context, aClass) && aClass)
}

/** To choose from all classes of a school, nobody needs the names of all its pupils. */
const withoutRolls = [...Object.keys(Classes.schema!.entries), 'optClsDiary'].filter(
  name => !['studentList', 'busStop', 'messageClass'].includes(name),
) as (keyof Classyear)[]

export const methods: Handlers = {
  updStdCurrCls: admin(({ store }) =>
    changeMembership(store, rolls => {
      for (const student of store.find(Students)) rolls.personChanged(student)
    }),
  ),

  insClass: admin((context, { _id, ...given }) => {
    granted(context.store.get(Schools, given.schoolID))
    changeMembership(context.store, rolls => rolls.create(given))
  }),

  insertStudentToClass: teachers((context, { class1, studentID: ids, doj }) => {
    const aClass = context.classOf(class1, 'staff')
    // Who is chosen once more keeps the day of joining: attendance and fees go by it.
    const there = new Set(presentIn(aClass).flatMap(line => (isOverBy(line, doj) || isAway(line) ? [] : line._id)))
    changeMembership(context.store, rolls => {
      for (const id of ids)
        if (!there.has(id)) {
          const student = context.store.need(Students, id)
          const first = doj ?? firstDay(aClass, student)
          assertMayJoin(context.everything, aClass, student, first)
          rolls.join(aClass._id, student, { doj: first })
        } else if (context.is(management)) rolls.confirm(aClass._id, id)
    })
  }),

  insertTeachersToClass: teachers((context, { class: classId, teacherID: id, doj, role }) => {
    const aClass = ledClass(context, classId)
    const employee = context.store.need(Employees, id)
    changeMembership(context.store, rolls => {
      rolls.employ(aClass._id, employee, { doj, headTeacher: role })
      rolls.keep(aClass._id, employee)
    })
  }),

  removeStd: teachers((context, id, _studentID, classId, _action, _school, meant) => {
    takeOff(context, context.store.need(Students, id), context.classOf(classId, 'staff'), meant)
  }),

  removeTeacher: teachers((context, teacherID, classId) => {
    const aClass = ledClass(context, classId)
    if (!changeMembership(context.store, rolls => rolls.release(aClass._id, `${aClass.schoolID}-${teacherID}`)))
      throw wrong('This employee is not in the class.')
  }),
}

export const publications: Publishers = {
  classes1: signedIn(({ asker, is }) => {
    const lists = asker.role?.alist?.addInfo
    const own = [...(lists?.classlistKey ?? []), ...(lists?.classtlistKey ?? [])]
    if (!is([...management, 'finance', 'tailor', 'superApprover', ...infirmary]))
      return [records(Classes, { _id: { $in: own } })]
    // Who writes to all pupils without managing the school can open no class, and finds them here.
    const needsRolls = is(['superApprover']) && !is(management)
    return [records(Classes, {}, needsRolls ? {} : { fields: withoutRolls })]
  }),
  classesone: signedIn(({ classOf, is }, _id) => [
    // The transport office opens all bus routes, a super approver all classes, to write to them, and the tailor and the
    // infirmary, to measure their students. The rules say how much of each.
    records(Classes, { _id: is(['gpsadmin', 'superApprover', 'tailor', ...infirmary]) ? _id : classOf(_id)._id }),
  ]),
}
