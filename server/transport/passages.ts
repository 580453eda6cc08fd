/*
 * Records how students get on and off a bus, come to class and go home, and with whom. A press
 * arrives through pickChg; record checks the right, the day's list, the health answers and the
 * person who takes the child, and then stores a passage. On a new or removed passage, follow tells
 * those concerned and corrects the times on the route's list. Because a passage gets its id from
 * the press that made it, a repeated press finds it, and pickBack can take it back.
 */
import dayjs from 'dayjs'
import { staff as staffRoles } from '../../contract/access.ts'
import { type Classyear, isRoute } from '../../contract/classes/classyear.ts'
import { Classes } from '../../contract/classes/kinds.ts'
import { presentOn } from '../../contract/classes/stays.ts'
import { belongsOn, type Day, dayAt, formatDay, momentFormat, today } from '../../contract/days.ts'
import { Students } from '../../contract/people/kinds.ts'
import { Passages, PickUpPersons } from '../../contract/transport/kinds.ts'
import {
  type HealthCheck,
  healthProblem,
  nameMissing,
  needsName,
  type Passage,
  type Passing,
  passageTypes,
  usualWaysOf,
  ways,
  whoMayTake,
} from '../../contract/transport/pickUps.ts'
import { crew, transportOffice } from '../../contract/transport/roles.ts'
import { lookAgain } from '../attendance/students/telling.ts'
import { changeMembership } from '../classes/members/membership.ts'
import { familyOf, holdersOf, notify, notifyFamilies } from '../core/outgoing/notify.ts'
import type { Records } from '../core/records/records.ts'
import { type Context, type Handlers, Refused, signedIn, staff, wrong, wrote } from '../core/rights/access.ts'
import { rule, servesClassOf } from '../core/rights/rules.ts'
import { type Acting, signatureOf } from '../core/rights/writer.ts'
import { assertStill } from '../core/rights/writes.ts'
import { type Publishers, records } from '../core/wire/live.ts'
import { begunAt, madeBy } from '../core/wire/press.ts'
import { routeOf, titleOf } from './access.ts'
import { assertConcerned, changePerson, concernedWith, tellOf } from './pickUps.ts'

/** How students come and go. */

const onRoll = { BusPickup: 'pick', BusDrop: 'drop', OthPick: undefined, OthDrop: undefined } as const

/** Whom a child went with may be asked weeks later: what has stood for a day isn't taken back in silence. */
function tellOfRemoval({ everything: store, asker }: Context, passage: Passage) {
  const { schoolId, studentId, recordDt, info } = passage
  // Without a user there is nobody to sign the message, so none is sent.
  if (!asker.userId) return
  const taken = `${signatureOf(store, asker.userId)} has taken back what was recorded: `
  // On the same day only an illness is taken back aloud, because its notice has already gone out.
  if (recordDt === today()) return isUnwell(passage) ? tellOfIllness(store, passage, taken) : undefined
  const text = `${taken}“${info}” of ${formatDay(recordDt)}`
  notifyFamilies(store, [studentId], { schoolId, text })
  // If the student's record is gone, the id and the school still stand. Otherwise its own fields
  // win, as they come last.
  const student = { _id: studentId, schoolID: schoolId, ...store.get(Students, studentId) }
  const office = holdersOf(store, schoolId, ['admin'])
  notify(store, office, { student, text: child => `${text}, for ${child}`, but: [asker.userId] })
}

/**
 * Only an explicit 'No' means unwell; a missing answer doesn't.
 */
const isUnwell = ({ healthChk }: HealthCheck) => healthChk === 'No'

/** It may show on a locked phone: nothing of the illness. */
function tellOfIllness(store: Records, { schoolId, studentId, classId }: Passage, taken = '') {
  const student = store.need(Students, studentId)
  const on = titleOf(store.need(Classes, classId))
  const text = (child: string) => `${taken}${child}, on ${on}, is not feeling well.`
  const parents = familyOf(store, studentId, 'parent')
  notify(store, parents, { student, text, opens: { page: 'pickUps' } })
  notify(store, holdersOf(store, schoolId, ['nurse'], parents), { student, text })
}

/** A route's list says when each passenger last got on and off: by what was recorded, and is still so. */
function follow(context: Context, passage: Passage | undefined, before: Passage | undefined) {
  const { store } = context
  if (!passage && before) tellOfRemoval(context, before)
  if (passage && !before && isUnwell(passage)) tellOfIllness(store, passage)
  const { type, classId, studentId, recordDt } = (passage ?? before)!
  lookAgain(store, [studentId], recordDt)
  // What happens in class has no time on the list, so such a passage ends here after the notices.
  const action = onRoll[type]
  const rider = store.get(Classes, classId)?.studentList?.find(each => each._id === studentId)
  if (!action || !rider) return
  // Looked up anew, not taken from the passage: after a removal the time falls back to the latest
  // one that remains, or to none.
  const last = store.first(Passages, { type, classId, studentId }, { sort: { createdDt: -1 } })?.createdDt
  // Two Date objects differ even when they hold the same time, so their numbers are compared.
  if (Number(last) !== Number(rider[action]))
    changeMembership(store, rolls => rolls.annotate(classId, studentId, { [action]: last }))
}

export const rules = [
  rule(Passages, {
    read: [
      { who: 'signedIn', if: (context, passage) => concernedWith(context, passage.studentId) },
      { who: 'signedIn', if: servesClassOf },
    ],
    // What was recorded for the wrong child has never happened.
    remove: [{ who: transportOffice }, { who: staffRoles, if: wrote }],
    follow,
  }),
]

export interface Pass extends HealthCheck {
  /**
   * At the bus it is pick or drop, in class pick1 or drop1.
   */
  action: Passing
  studentId: string
  /** How, or with whom. */
  way: string
}

function infoOf(aClass: Classyear, { action, way, healthChk, comm }: Pass) {
  const said = {
    pick: `Boarded ${titleOf(aClass)}`,
    drop: `Left ${titleOf(aClass)}, picked up by ${way}`,
    pick1: `Came to class: ${way}`,
    drop1: `Went home: ${way}`,
  }[action]
  // Empty parts drop out: boarding unwell without a remark gives “Boarded Lake Road. Not feeling
  // well”.
  return [said, isUnwell({ healthChk }) && 'Not feeling well', comm].filter(Boolean).join('. ')
}

/** A day may have several of a kind: a bus is boarded in the morning, and again after school. */
export function passageOf({ asker }: Acting, aClass: Classyear, pass: Pass, at: Date) {
  // The action is stored as the type. The way survives only in the words of info, and for boarding
  // not even there.
  const { action, way, ...told } = pass
  return {
    ...told,
    type: passageTypes[action],
    schoolId: aClass.schoolID!,
    classId: aClass._id,
    recordDt: dayAt(at),
    createdDt: at,
    info: infoOf(aClass, pass),
    creationId: asker.userId!,
  }
}

/** At the bus, a name in parentheses may follow the choice. */
function isKnownWay(store: Records, { action, studentId, way }: Pass) {
  if (action === 'pick') return true
  // Thrown and not answered with false, since assertAllowed lets a false answer through once the
  // hand-over is old enough.
  if (action === 'drop' && needsName(way)) throw wrong(nameMissing)
  const persons = store.find(PickUpPersons, { studentID: studentId })
  // Coming to class has a fixed list of ways; for leaving, the student and the persons entered for
  // him decide.
  const known = action === 'pick1' ? ways[action] : whoMayTake(store.need(Students, studentId), persons, action)
  // Where “Uncle” is known, “Uncle(name)” passes at the bus, but in class only “Uncle” does.
  return known.some(each => way === each || (action === 'drop' && way.startsWith(`${each}(`)))
}

/**
 * The list decides at the door. Without a line that was the list as it stood before, and where it has changed since, nobody can
 * undo the hand-over: it is recorded, and those hear of it at once who must.
 */
function assertAllowed(context: Context, pass: Pass, at: Date) {
  if (isKnownWay(context.store, pass)) return
  const { studentId, way } = pass
  // After 20 seconds a stranger is still refused; after five minutes the hand-over is recorded and
  // told. An empty way is refused at any age.
  if (!way || Date.now() - at.getTime() < 30_000)
    throw wrong(`${way || 'Nobody'} is not among those who may pick this student.`)
  const ward = context.store.need(Students, studentId)
  const text = (child: string) =>
    `${way} has collected ${child} (${dayjs(at).format(momentFormat)}), and is not among those who may.`
  tellOf(context.everything, ward, text, holdersOf(context.everything, ward.schoolID!, ['admin']))
}

/** The route or the class, for those who work with it, and for who did on that day. */
function placeOf(context: Context, classId: string | undefined, isBus: boolean, day: Day) {
  const aClass = context.store.get(Classes, classId)
  // Who served here on that day may still record for it, even if the assignment has ended since.
  const served = aClass?.classTeacher?.some(line => context.isEmployee(line._id) && belongsOn(day, line))
  // The kind must fit as well: a class that is given as a bus goes on to routeOf, which refuses
  // it.
  if (aClass && served && isRoute(aClass) === isBus) return aClass
  return isBus ? routeOf(context, classId, 'staff') : context.classOf(classId, 'staff')
}

function record(context: Context, classId: string | undefined, pass: Pass, pressedAt: Date) {
  const { store } = context
  const { press } = context.connection
  const made = press && store.get(Passages, madeBy(press))
  // This comes before the quiet return, so that nobody gets a success for a press that somebody
  // else has recorded.
  if (made && !wrote(context, made)) throw new Refused()
  // It is sent until the answer has arrived, which may take longer than a press is remembered. What it has recorded stands.
  if (made) return
  const { action, studentId } = pass
  const atBus = action === 'pick' || action === 'drop'
  // Only the bus asks for a role here. For a class, placeOf decides.
  if (atBus && !context.is(crew)) throw new Refused()
  const at = begunAt(pressedAt, context.connection.pressedAt)
  // The day of the passage counts, not today: what happened yesterday is held against yesterday's
  // staff and yesterday's list.
  const aClass = placeOf(context, classId, atBus, dayAt(at))
  const rider = presentOn(aClass, dayAt(at)).find(each => each._id === studentId)
  if (!rider) throw wrong(`This student is not ${atBus ? 'a passenger of the route' : 'in the class'}.`)
  const problem = healthProblem(pass)
  if (problem) throw wrong(problem)
  const passage = passageOf(context, aClass, pass, at)
  // This may send notices, so the checks that can only refuse stand before it.
  assertAllowed(context, pass, at)
  store.put(Passages, press ? { _id: madeBy(press), ...passage } : passage)
}

export const methods: Handlers = {
  pickChg: signedIn((context, way, _school, studentId, action, at, classId, more, wasActive) => {
    // The same call also edits who may pick a student up; any other action is a passage.
    if (action === 'change' || action === 'delete') return changePerson(context, way, studentId, action, wasActive)
    // A plain string is the remark alone; an object brings the health answers with it.
    const told = typeof more === 'string' ? { comm: more.trim() } : more
    // The named fields follow the spread, so nothing in `more` can replace the action, the student
    // or the way.
    record(context, typeof classId === 'string' ? classId : undefined, { ...told, action, studentId, way }, at)
  }),

  pickBack: staff((context, _school, press) => {
    const { store, connection } = context
    const passage = store.get(Passages, madeBy(press))
    // The press is settled even if it has recorded nothing; then there is nothing to remove and
    // the call ends quietly.
    connection.settle(press)
    if (!passage) return
    if (!wrote(context, passage)) throw new Refused()
    store.remove(Passages, passage._id)
  }),

  insertTransToStudentInClass: staff((context, { class1, pickDropType, studentID: ids }, was) => {
    const { store, classOf } = context
    const aClass = classOf(class1, 'staff')
    // One stranger among the ids stops the whole call before any line is changed.
    const stranger = ids.find(id => !aClass.studentList?.some(each => each._id === id))
    if (stranger) throw wrong(`${stranger} is not in the class.`)
    assertStill(context, { ways: usualWaysOf(aClass, ids) }, was)
    changeMembership(store, rolls => {
      for (const id of ids) rolls.annotate(aClass._id, id, { pickDropType })
    })
  }),
}

export const publications: Publishers = {
  pickcsr: signedIn((context, studentId) => {
    assertConcerned(context, studentId)
    return [records(Passages, { studentId })]
  }),
  clspickdrop: staff(({ classOf }, classId, recordDt) => {
    // The list of the day that is asked for, so whoever has left since still shows. The passages
    // are found by student, not by class, so those at the bus come along.
    const students = presentOn(classOf(classId, 'staff'), recordDt).map(each => each._id!)
    return [records(Passages, { recordDt, studentId: { $in: students } })]
  }),
  clsPickPersons: signedIn((context, classId) => {
    // The caller gives only an id, so the kind is read from the class itself, and placeOf chooses
    // its check by it.
    const isBus = isRoute(context.store.need(Classes, classId))
    const students = { $in: presentOn(placeOf(context, classId, isBus, today()), today()).map(each => each._id!) }
    // Whose access has ended decides too.
    return [records(PickUpPersons, { studentID: students }), records(Students, { _id: students })]
  }),
}
