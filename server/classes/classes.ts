import { management, teaching } from '../../contract/access.ts'
import {
  type Classyear,
  className,
  describedFields,
  isFinished,
  isOverBy,
  isRoute,
  leadFields,
  leadsClass,
  leavesNoTrace,
  presentIn,
  type StObj,
  seatsFilled,
  servingIn,
} from '../../contract/classes/classyear.ts'
import { type GroupMove, moveProblem } from '../../contract/classes/forms.ts'
import { Classes } from '../../contract/classes/kinds.ts'
import { type AnyDay, dateOf, dayOf, formatDay, isWithin, today } from '../../contract/days.ts'
import { isSameId } from '../../contract/ids.ts'
import type { Meant } from '../../contract/meant.ts'
import { Employees, Students } from '../../contract/people/kinds.ts'
import { studentCalled, subjectCalled } from '../../contract/people/names.ts'
import type { Student } from '../../contract/people/student.ts'
import { Terms } from '../../contract/results/kinds.ts'
import { Schools, Subjects } from '../../contract/setup/kinds.ts'
import { groupBy } from '../../contract/sums.ts'
import { homeOf } from '../../contract/transport/busStops.ts'
import { counted } from '../../contract/words.ts'
import { holdersOf, notify } from '../core/outgoing/notify.ts'
import type { Records } from '../core/records/records.ts'
import { type Context, type Handlers, only, Refused, refuseFor, signedIn, wrong } from '../core/rights/access.ts'
import { rule } from '../core/rights/rules.ts'
import { type Publishers, records } from '../core/wire/live.ts'
import { feeCarried } from '../fees/charges.ts'
import { rhythmsAfter } from '../fees/moves.ts'
import { assertAtSchool } from './members/lines.ts'
import { changeMembership } from './members/membership.ts'
import { mainsBeside, namesOfEmployee, namesOfStudent } from './members/mirrors.ts'
import { closedOn, firstDay, isToCome, rollAfter, tidied } from './members/stays.ts'

const admin = only(['admin'])
const teachers = only(teaching)

/** A role in a class opens its students' records, so a teacher who merely teaches there gives none away. */
export const leads = ({ is, asker }: Context, aClass: Classyear) =>
  is(management) || leadsClass(aClass, asker.role?.alist?.addInfo?.empIdf)

/** Their records stay shut to the class until the office confirms the places. */
export function askToConfirm(store: Records, aClass: Classyear, before: Classyear | undefined) {
  const { _id, schoolID: schoolId = '' } = aClass
  const known = new Set(before && presentIn(before).flatMap(each => (each.enteredBy ? each._id : [])))
  const entered = presentIn(aClass).filter(each => each.enteredBy && !known.has(each._id))
  if (!entered.length) return
  const names = entered.length > 5 ? `${entered.length} students` : entered.map(each => each.studentName).join(', ')
  const by = store.get(Employees, entered[0]!.enteredBy)?.teacherName ?? 'A member of the staff'
  notify(store, holdersOf(store, schoolId, ['admin']), {
    schoolId,
    text: `${by} has added ${names} to ${className(aClass)}. Please press “Confirm” under “Class Students”: until then their records stay shut there.`,
    opens: { page: 'classStudents', class: _id },
  })
}

function ledClass(context: Context, classId: string) {
  const aClass = context.classOf(classId, 'staff')
  if (!leads(context, aClass)) throw new Refused()
  return aClass
}

/** What is known of a student in a class that holds in the next one of its kind. A stop does where the new route has it. */
function carried({ electives, pickDropType, bstop }: StObj, { busStop = [] }: Classyear): Partial<StObj> {
  const stop = bstop ? busStop.find(({ code }) => code === bstop) : undefined
  return { electives, pickDropType, bstop: stop?.code, stopName: stop?.stopName }
}

type Deed = 'promoted' | 'moved'

/** Where a student was to go until now, or was put today: what is entered anew takes its place. A year has one main class. */
function overtaken(store: Records, { _id, schoolID }: Student, from: Classyear, to: Classyear, deed: Deed) {
  const movedTo = deed === 'moved' ? presentIn(from).find(place => place._id === _id)?.movedTo : undefined
  const isRival = (aClass: Classyear) =>
    aClass._id === movedTo || (aClass.typeOfClass === 'Main' && to.typeOfClass === 'Main' && aClass.year === to.year)
  return store
    .find(Classes, { schoolID, 'studentList._id': _id })
    .filter(aClass => aClass._id !== from._id && aClass._id !== to._id && isRival(aClass))
    .filter(aClass => presentIn(aClass).some(place => place._id === _id && leavesNoTrace(place)))
    .map(aClass => aClass._id)
}

const isOwnPrice = ({ feeTemplate = [] }: Classyear, feeId: string | undefined) =>
  !!feeId && !feeTemplate.includes(feeId)

/** Puts the chosen students, as far as they are still there, into the other class. */
function handOn({ store, classOf }: Context, move: GroupMove, deed: Deed) {
  refuseFor(moveProblem(move))
  const [from, to] = [classOf(move.idSelected), classOf(move.toClass)]
  const chosen = new Set(move.studentName)
  const students = presentIn(from)
    .filter(place => move.allStd || chosen.has(place.studentID!))
    .flatMap(place => store.get(Students, place._id) ?? [])
    .filter(student => student.status)
  if (!students.length) throw wrong('None of these students is active in the class.')
  if (deed === 'moved' && move.joinDate) assertJoinedBy(from, students, move.joinDate)
  const placesIn = (aClass: Classyear) => new Map(presentIn(aClass).map(place => [place._id, place]))
  const [here, there] = [placesIn(from), placesIn(to)]
  // Next year's classes are sorted before they begin.
  const dayFor = (student: Student) => {
    const place = here.get(student._id)!
    return move.joinDate ?? (isToCome(place) ? place.doj! : firstDay(to, student))
  }
  const isSettled = (place: StObj | undefined) => !!place && !place.dol && !isToCome(place)
  const coming = students.filter(({ _id }) => !isSettled(there.get(_id)))
  const isAlike = from.typeOfClass === to.typeOfClass
  changeMembership(store, rolls => {
    for (const student of students)
      for (const id of overtaken(store, student, from, to, deed)) rolls.takeOff(id, student._id)
    for (const student of coming) {
      const [place, known] = [here.get(student._id)!, there.get(student._id)]
      const doj = dayFor(student)
      // Who was only to leave, and not before then, hasn't been away.
      if (known && !isToCome(known) && isWithin(doj, undefined, known.dol)) rolls.keepStudent(to._id, student._id)
      else
        rolls.join(to._id, student, {
          ...(isAlike && carried(place, to)),
          doj,
          feeId: feeCarried(store, place, from, to),
        })
    }
    if (deed === 'moved') for (const student of students) rolls.moveOn(from._id, student, to._id, dayFor(student))
  })
  const already = students.length - coming.length
  const stopless = isRoute(to) ? presentIn(store.need(Classes, to._id)).filter(place => !place.bstop).length : 0
  const doubled = deed === 'promoted' ? students.filter(({ _id }) => mainsBeside(store, _id, to).length).length : 0
  // The school grants an own price for a year. Who had one is charged like the class now.
  const former = deed === 'promoted' ? coming.filter(({ _id }) => isOwnPrice(from, here.get(_id)?.feeId)) : []
  const priced = presentIn(store.need(Classes, to._id)).flatMap(place => (place.feeId ? place._id! : []))
  const dearer = former.filter(({ _id }) => !priced.includes(_id)).map(studentCalled)
  const [first] = coming.map(student => dayOf(dayFor(student))).sort()
  const done = deed === 'promoted' && from.typeOfClass !== 'Main' ? 'copied' : deed
  const later = first && first > today() ? ` from ${formatDay(first)}` : ''
  return [
    `${counted(coming.length, 'student')} ${done} to ${className(to)} (${to.year})${later}.`,
    ...(already ? [`Already there: ${already}.`] : []),
    ...(doubled ? [`In another class of ${to.year} as well: ${doubled}.`] : []),
    ...(dearer.length ? [`Without the own fee group of before: ${dearer.join(', ')}.`] : []),
    ...(stopless ? [`Without a stop of this route: ${stopless}.`] : []),
    ...(deed === 'moved'
      ? rhythmsAfter(
          store,
          coming.map(student => ({ student, day: dayFor(student) })),
          from,
          to,
        )
      : []),
  ].join(' ')
}

/** A class of last year keeps its own marks and attendance: the new year's pupils don't go there. */
export function assertNotOver({ school }: Context, to: Classyear, joinDate: AnyDay = today()) {
  const [day, { currYear }] = [dayOf(joinDate), school()]
  // On a day of last year, it was still running.
  const running = day < today() ? to.year : currYear
  if (to.typeOfClass === 'Main' && isFinished(to, running, day))
    throw wrong(
      `${className(to)} (${to.year}) is over${day > today() ? ` by ${formatDay(day)}` : ''}. Choose the class of the next year, or add it first.`,
    )
}

/** Who was put into the wrong class is in the other from the day of joining that one. */
function putRight(context: Context, move: GroupMove) {
  const chosen = presentIn(context.classOf(move.idSelected)).filter(
    ({ studentID = '' }) => move.allStd || move.studentName?.includes(studentID),
  )
  if (!chosen.length) return handOn(context, move, 'moved')
  return [...groupBy(chosen, place => place.doj && dayOf(place.doj)).values()]
    .map(places => {
      const studentName = places.map(place => place.studentID!)
      return handOn(context, { ...move, allStd: false, studentName, joinDate: places[0]!.doj }, 'moved')
    })
    .join(' ')
}

/** The day of a move ends their stay in the class. */
function assertJoinedBy(aClass: Classyear, students: { _id: string }[], day: AnyDay) {
  const moving = new Set(students.map(student => student._id))
  const late = presentIn(aClass).find(place => moving.has(place._id!) && !isWithin(day, place.doj, undefined))
  if (late)
    throw wrong(`Start Date can’t be before ${formatDay(late.doj)}, when ${studentCalled(late)} joined this class.`)
}

/** To choose from all classes of a school, nobody needs the names of all its pupils. */
const withoutRolls = [...Object.keys(Classes.schema!.entries), 'optClsDiary'].filter(
  name => !['studentList', 'busStop', 'messageClass'].includes(name),
) as (keyof Classyear)[]

export const methods: Handlers = {
  updStdCurrCls: admin(({ store }) =>
    changeMembership(store, rolls => {
      for (const student of store.find(Students)) rolls.studentChanged(student)
    }),
  ),

  insClass: admin((context, { _id, ...given }) => {
    if (!context.store.get(Schools, given.schoolID)) throw new Refused()
    changeMembership(context.store, rolls => rolls.create(given))
  }),

  stdPromoGroup: admin((context, move) => {
    assertNotOver(context, context.classOf(move.toClass), move.joinDate)
    return handOn(context, move, 'promoted')
  }),
  stdMoveGroup: admin((context, move, meant) => {
    if (meant === 'slip') return putRight(context, move)
    assertNotOver(context, context.classOf(move.toClass), move.joinDate)
    return handOn(context, move, 'moved')
  }),

  insertStudentToClass: teachers((context, { class1, studentID: ids, doj }) => {
    const aClass = context.classOf(class1, 'staff')
    // Who is chosen once more keeps the day of joining: attendance and fees go by it.
    const there = new Set(presentIn(aClass).flatMap(line => (isOverBy(line, doj) || isToCome(line) ? [] : line._id)))
    changeMembership(context.store, rolls => {
      for (const id of ids)
        if (!there.has(id)) {
          assertNotOver(context, aClass, doj)
          const student = context.store.need(Students, id)
          rolls.join(aClass._id, student, { doj: doj ?? firstDay(aClass, student) })
        } else if (context.is(management)) rolls.confirm(aClass._id, id)
    })
  }),

  insertTeachersToClass: teachers((context, { class: classId, teacherID: id, doj, role }) => {
    const aClass = ledClass(context, classId)
    const employee = context.store.need(Employees, id)
    changeMembership(context.store, rolls => {
      rolls.employ(aClass._id, employee, { doj, headTeacher: role })
      rolls.keepEmployee(aClass._id, employee._id)
    })
  }),

  removeStd: teachers((context, id, _studentID, classId, _action, _school, meant) => {
    const aClass = context.classOf(classId, 'staff')
    if (!changeMembership(context.store, rolls => rolls.takeOff(aClass._id, id, meant)))
      throw wrong('This student is not in the class.')
  }),

  removeTeacher: teachers((context, teacherID, classId) => {
    const aClass = ledClass(context, classId)
    if (!changeMembership(context.store, rolls => rolls.strikeEmployee(aClass._id, `${aClass.schoolID}-${teacherID}`)))
      throw wrong('This employee is not in the class.')
  }),
}

// What forms write directly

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
    return facts ? { ...entry, ...facts } : { ...entry, ...known.get(code) }
  })
}

function listsOf(context: Context, aClass: Classyear, before?: Classyear, meant?: Meant): Partial<Classyear> {
  const { everything } = context
  const { schoolID, studentList = [], classTeacher = [], subList = [], termList = [] } = aClass
  const students = () =>
    completed(studentList, before?.studentList, 'studentID', (place, known) => {
      const student = everything.get(Students, `${schoolID}-${place.studentID}`)
      assertAtSchool(student, place, known)
      const stop = aClass.busStop?.find(({ code }) => code === place.bstop)
      const stopName = place.bstop ? (stop?.stopName ?? place.stopName) : undefined
      const rides = isRoute(aClass) && { stopName, loc: homeOf(student) }
      return student && { ...namesOfStudent(student), doj: place.doj ?? firstDay(aClass, student), ...rides }
    })
  const employees = () =>
    completed(classTeacher, before?.classTeacher, 'teacherID', (place, known) => {
      const employee = everything.get(Employees, `${schoolID}-${place.teacherID}`)
      assertAtSchool(employee, place, known)
      return employee && { ...namesOfEmployee(employee), doj: place.doj ?? dateOf(today()) }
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
  const isNew = (list: keyof Classyear) => aClass[list] !== before?.[list]
  const roll = isNew('studentList') && {
    studentList: rollAfter(context, aClass, students(), before?.studentList, meant),
  }
  return {
    closedOn: closedOn(aClass, before),
    ...(roll && { ...roll, currFilledSeat: seatsFilled(roll) }),
    ...(isNew('classTeacher') && { classTeacher: employees().flatMap(line => tidied(line) ?? []) }),
    ...(isNew('subList') && { subList: subjects() }),
    ...(isNew('termList') && { termList: terms() }),
  }
}

/** What its teachers keep of a class. Its name, year, kind and bus are the administrators'. */
const taught = [...describedFields, 'studentList', 'subList', 'termList', 'Timetable', 'page', 'reslist'] as const

/** What the class has, and its families see of it. */
const switches = Object.keys(Classes.schema!.entries).filter(name => name.startsWith('opt')) as (keyof Classyear)[]

export const rules = [
  rule(Classes, {
    read: [{ who: ['gpsadmin'], if: (_, aClass) => aClass.typeOfClass === 'BusRoute' }],
    update: [
      { who: ['admin'] },
      { who: teaching, if: ({ opensClass }, { _id }) => opensClass(_id, 'staff'), fields: taught },
      { who: teaching, if: leads, fields: ['classTeacher', ...leadFields, ...switches] },
    ],
    remove: ['admin'],
    fixed: ['class1', 'section'],
    check({ everything }, aClass, before) {
      const { _id, schoolID, year, class1 } = aClass
      const others = () => everything.find(Classes, { schoolID, year, class1: { $alike: class1 }, _id: { $ne: _id } })
      if (before && year !== before.year && others().some(other => isSameId(className(other), className(aClass))))
        throw wrong(`${year} has a class or group ${className(before)} already.`)
    },
    stamp: listsOf,
  }),

  // The class teacher opens more than the rest of a class's staff.
  rule(Classes, {
    check({ is, isEmployee }, aClass, before) {
      const roleIn = (one?: Classyear) =>
        servingIn(one).find(each => isEmployee(`${aClass.schoolID}-${each.teacherID}`))?.headTeacher
      if (!is(management) && roleIn(aClass) === 'Class-Teacher' && roleIn(before) !== 'Class-Teacher')
        throw wrong('Nobody raises their own role in a class. Please ask the office.')
    },
  }),
]

export const publications: Publishers = {
  classes1: signedIn(({ asker, is }) => {
    const lists = asker.role?.alist?.addInfo
    const own = [...(lists?.classlistKey ?? []), ...(lists?.classtlistKey ?? [])]
    if (!is([...management, 'finance', 'tailor', 'superApprover'])) return [records(Classes, { _id: { $in: own } })]
    // Who writes to all pupils without managing the school can open no class, and finds them here.
    const needsRolls = is(['superApprover']) && !is(management)
    return [records(Classes, {}, needsRolls ? {} : { fields: withoutRolls })]
  }),
  classesone: signedIn(({ classOf, is }, _id) => [
    // The transport office opens all bus routes, a super approver all classes, to write to them, and the tailor, to measure
    // their students. The rules say how much of each.
    records(Classes, { _id: is(['gpsadmin', 'superApprover', 'tailor']) ? _id : classOf(_id)._id }),
  ]),
}
