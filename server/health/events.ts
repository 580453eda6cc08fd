/*
 * Takes a medical event from the staff who note it through the infirmary or the office to the
 * parents. `holderOf` reads from the event with whom it is, and `release` passes it on if it is
 * still with the one who hands it over. The methods do this through `handOn`, which goes past the
 * rules and announces the event itself; a change by form goes through the rules, whose `follow`
 * announces it when the holder has changed. Either way `announce` needs the event as it is after
 * the change.
 */
import { holds, management, type Role, staff as staffRoles } from '../../contract/access.ts'
import { Classes } from '../../contract/classes/kinds.ts'
import { className } from '../../contract/classes/names.ts'
import { dayAt } from '../../contract/days.ts'
import { fieldsOf, type Holder, holderOf, type MedicalEvent, whereItIs } from '../../contract/health/events.ts'
import { MedicalEvents } from '../../contract/health/kinds.ts'
import { carers, infirmary } from '../../contract/health/roles.ts'
import type { Teacher } from '../../contract/people/employee.ts'
import { Students } from '../../contract/people/kinds.ts'
import { groupBy, sum } from '../../contract/sums.ts'
import { withheld } from '../../contract/words.ts'
import { holdersOf, rolesIn, toldOf } from '../core/outgoing/notify.ts'
import { numbersOf } from '../core/outgoing/reach.ts'
import { notifyOnce, takeBackNews } from '../core/outgoing/told.ts'
import type { Records } from '../core/records/records.ts'
import { type Context, type Handlers, managers, only, signedIn, staff, wrong } from '../core/rights/access.ts'
import { familyFinds } from '../core/rights/features.ts'
import { rule, servesClassOf } from '../core/rights/rules.ts'
import { type Acting, writerOf } from '../core/rights/writer.ts'
import { type Publishers, records } from '../core/wire/live.ts'
import { needsFor } from './needs.ts'
import { lineOf, patientOf, servesMainClass } from './patients.ts'
import { tellOfChange, tellParents } from './telling.ts'

type Stamps = Partial<MedicalEvent>

function modified(acting: Acting, at: Date): Stamps {
  const { user, name, employee } = writerOf(acting)
  return { modiId: employee?.id, modiBy: name, modiUId: user._id, lastModiDt: at }
}

/** What says who has written the part of the teacher, the nurse or the doctor. */
export function signed(acting: Acting, part: keyof typeof fieldsOf, at = new Date()): Stamps {
  const { user, name, employee } = writerOf(acting)
  // The teacher's part holds a time and no name, because `opened` has already put the writer into
  // the creation fields.
  const parts = {
    teacher: { modiDtTeach: at },
    nurse: { nurseId: employee?.id, nurseName: name, nurseUId: user._id, modiDtNurse: at },
    doctor: { drId: employee?.id, drName: name, drUId: user._id, modiDtDr: at },
  }
  return { ...modified(acting, at), ...parts[part] }
}

/** All that a new event says of its student, its class and its writer. */
export function opened(
  acting: Acting,
  { classId, studentId }: Pick<MedicalEvent, 'classId' | 'studentId'>,
  at = new Date(),
): Stamps {
  const { store } = acting
  const { user, employee } = writerOf(acting)
  // A new event needs an employee for its `creationId`. The later stamps do without one and leave
  // the id undefined.
  if (!employee) throw wrong('Not able to find your employee Id. Must be a problem with data. Please contact Admin')
  const { studentID, studentName } = lineOf(store, classId, studentId, dayAt(at))
  const aClass = store.need(Classes, classId)
  // A class shown as 5A in the year 2026 becomes “5A(2026)”. This is kept as text and doesn't
  // follow a later change of the class. The release flags start as false, so nothing has been
  // handed on yet.
  return {
    studentDId: studentID,
    studentName,
    classDisplay: `${className(aClass)}(${aClass.year})`,
    createdDt: at,
    creationId: employee.id,
    creationUId: user._id,
    creationBy: employee.name,
    relByTeach: false,
    relByNurse: false,
    relByDr: false,
    relToParent: false,
    isDrAdvice: false,
    ...signed(acting, 'teacher', at),
  }
}

/** A release that is taken back was none. */
const releaseDates = ({ relByNurse, relDtNurse, relByDr, relDtDr, relToParent, relToParentDt }: MedicalEvent) => ({
  relDtNurse: relByNurse ? relDtNurse : undefined,
  relDtDr: relByDr ? relDtDr : undefined,
  relToParentDt: relToParent ? relToParentDt : undefined,
})

/**
 * Where to look for the signer of each part. The teacher's is whoever created the event, so that
 * part counts as signed from the start.
 */
const signatures = { teacher: 'creationUId', nurse: 'nurseUId', doctor: 'drUId' } as const
const parts = ['teacher', 'nurse', 'doctor'] as const

/** An administrator's correction leaves the others' signatures as they are, but what nobody has signed yet is the own word. */
function corrected(context: Context, event: MedicalEvent, before: MedicalEvent): Stamps {
  const { userId, roles } = context.asker
  // Picks the parts that the asker signs with this change. If an administrator fills in a nurse's
  // field that no nurse has signed, the administrator signs it; if a nurse has signed, just the
  // general stamp of the change is renewed.
  const own = parts.filter(part => {
    const signer = before[signatures[part]]
    // Outside the management, the rules for updates have already checked that the asker may write
    // while the event is with this holder.
    const isTheirs = signer === userId || holds(roles, [part]) || !context.is(management)
    // A field that was emptied doesn't count as written, so clearing an unsigned part puts no name
    // under it.
    const isWritten = fieldsOf[part].some(field => event[field] && event[field] !== before[field])
    return (isTheirs && holderOf(before) === part) || (isWritten && !signer)
  })
  return Object.assign(modified(context, new Date()), ...own.map(part => signed(context, part)))
}

/** Tells the next in line, and answers how many that reaches. */
function announce({ store }: Pick<Acting, 'store'>, event: MedicalEvent): number {
  const holder = holderOf(event)
  // Returns before any news is taken back, so an event that comes back to the teacher leaves
  // earlier news standing and reaches nobody.
  if (holder === 'teacher') return 0
  // It no longer waits for whoever had it before.
  takeBackNews(store, event._id)
  if (holder === 'parents') return tellParents(store, MedicalEvents, event.studentId, event)
  return tellHolders(store, event, holder)
}

/** Administrators also look after what waits for a nurse or a doctor who isn't there. They have a page of their own for it. */
function tellHolders(store: Records, event: MedicalEvent, holder: 'nurse' | 'doctor' | 'admin') {
  // The event stands in for the student in the news, with the student's id put over its own; the
  // event's id goes into `about`.
  const { _id: id, schoolID: schoolId, studentId: _id } = event
  const admins = rolesIn(store, schoolId, ['admin']).map(each => each.userId)
  // Someone who is both an administrator and a nurse falls into one group, and so isn't told
  // twice. Both groups are added up for the answer.
  const byPage = groupBy(holdersOf(store, schoolId, [holder]), userId =>
    admins.includes(userId) ? 'medicalEvents' : 'infirmary',
  )
  return sum([...byPage], ([page, userIds]) =>
    notifyOnce(store, userIds, {
      student: { ...event, _id },
      text: child => `A medical event of ${child} waits for you.`,
      opens: { page },
      about: { cache: MedicalEvents.cache, id },
    }),
  )
}

/**
 * Tells again of events that wait for a nurse or a doctor whose role is among the deserted. The
 * events stay as they are, and news sent earlier isn't taken back, as `announce` would do. `$ne:
 * true` also finds events that lack the flag.
 */
export function passOnEvents(store: Records, { schoolID = '' }: Teacher, deserted: readonly Role[]) {
  for (const event of store.find(MedicalEvents, { schoolID, relToParent: { $ne: true } })) {
    const holder = holderOf(event)
    if ((holder === 'nurse' || holder === 'doctor') && deserted.includes(holder)) tellHolders(store, event, holder)
  }
}

/** As it is now, and not when the event was noted. */
function specialNeed(context: Context, { studentId }: MedicalEvent) {
  const student = context.store.get(Students, studentId)
  if (!student) return undefined
  // Undefined details mean that the asker may not see them, which differs from empty ones: a need
  // without details reads “Yes”.
  const { any, details } = needsFor(context, student)
  if (details === undefined) return withheld
  // The family hasn't seen every check-up, so nothing tells it that there is none.
  return any ? details || 'Yes' : familyFinds(context, 'health', studentId) ? undefined : 'None'
}

const isWith = (holder: Holder) => (_: Context, event: MedicalEvent) => holderOf(event) === holder
/**
 * Own means that the asker serves the class, not that they wrote the event. Once it is handed on,
 * staff can neither change nor remove it by this.
 */
const isOwnAndNew = (context: Context, event: MedicalEvent) =>
  holderOf(event) === 'teacher' && servesClassOf(context, event)

/**
 * Staff, nurses and doctors may write the fields of their own part while the event is with them.
 * The management has no such limit and can set the release flags by form, which is why the stamp
 * and `follow` deal with flags that change.
 */
export const rules = [
  rule(MedicalEvents, {
    read: [
      { who: management },
      { who: infirmary, if: (_, event) => event.relByTeach },
      { who: staffRoles, if: (context, { studentId }) => servesMainClass(context, studentId) },
      { who: staffRoles, if: servesClassOf },
      { who: 'signedIn', if: (context, event) => event.relToParent && familyFinds(context, 'health', event.studentId) },
    ],
    derived: { specialNeed },
    insert: [{ who: staffRoles, if: servesClassOf, fields: ['classId', 'studentId', ...fieldsOf.teacher] }],
    update: [
      { who: management },
      { who: staffRoles, if: isOwnAndNew, fields: fieldsOf.teacher },
      { who: ['nurse'], if: isWith('nurse'), fields: fieldsOf.nurse },
      { who: ['doctor'], if: isWith('doctor'), fields: fieldsOf.doctor },
    ],
    remove: [{ who: management }, { who: staffRoles, if: isOwnAndNew }],
    fixed: ['classId', 'studentId'],
    // The release dates come last so that they win: where a flag was taken back, its date is
    // overwritten with undefined.
    stamp: (context, event, before) =>
      before ? { ...corrected(context, event, before), ...releaseDates(event) } : opened(context, event),
    // The office hands it on by its form, too.
    follow(context, event, before) {
      // Asks about the state before the change, since a family that hadn't seen the event has no
      // change to hear of. If it is taken back or removed, undefined stands for the new state.
      if (before?.relToParent)
        tellOfChange(context.store, MedicalEvents, before.studentId, Object.values(fieldsOf).flat(), [
          before,
          event?.relToParent ? event : undefined,
        ])
      if (event && before && holderOf(event) !== holderOf(before)) announce(context, event)
    },
  }),
]

/**
 * The keys are the holders who can hand an event on. Parents aren't among them, so their having it
 * is the end of the way.
 */
const releases = {
  teacher: () => ({ relByTeach: true }),
  nurse: at => ({ relByNurse: true, relDtNurse: at }),
  doctor: at => ({ relByDr: true, relDtDr: at }),
  admin: at => ({ relToParent: true, relToParentDt: at }),
} satisfies Record<string, (at: Date) => Stamps>

export function release(acting: Acting, id: string, from: keyof typeof releases, at = new Date()) {
  const holder = holderOf(acting.store.need(MedicalEvents, id))
  // Also stops a second click: by then the event is with the next holder, and the caller hears
  // where it is instead of handing it on twice.
  if (holder !== from) throw wrong(whereItIs[holder])
  // Whoever hands it on hears whom that has reached, so the next are told by that.
  return acting.store.withoutRules.update(MedicalEvents, id, {
    set: { ...releases[from](at), ...modified(acting, at) },
  })
}

/** Answers whom that has reached, and what is left to do where a hurt child comes home to parents who know nothing. */
function handOn(context: Context, id: string, from: keyof typeof releases) {
  // The release comes first, because `announce` finds those to tell from the new holder.
  const event = release(context, id, from)
  const told = announce(context, event)
  if (told || holderOf(event) !== 'parents') return toldOf(told)
  // Reached when the event is now with the parents and the news got to none of them. If the
  // student's record is gone, the numbers are asked of an empty one.
  return `${toldOf(told)} Please call the family: ${numbersOf(context.store.get(Students, event.studentId) ?? {})}.`
}

export const methods: Handlers = {
  infirmSendNurse: staff((context, id) => {
    // `release` goes past the rules, so the asker's tie to the event's class has to be checked
    // here. For the other three methods the role is enough, together with the check of the holder.
    context.classOf(context.store.need(MedicalEvents, id).classId, 'staff')
    return handOn(context, id, 'teacher')
  }),
  infirmSentByNurse: only(['nurse'])((context, id) => handOn(context, id, 'nurse')),
  infirmSentByDr: only(['doctor'])((context, id) => handOn(context, id, 'doctor')),
  infirmSendToParent: managers((context, id) => handOn(context, id, 'admin')),
}

/**
 * The staff's list goes through `classOf` and a student's through `patientOf`, so what is asked
 * for is settled before the query. The office's span of time includes both its ends.
 */
export const publications: Publishers = {
  infirmClass: staff(({ classOf }, _school, classId) => [
    records(MedicalEvents, { classId: classOf(classId, 'staff')._id }),
  ]),
  infirmSchool: only(carers)((_, schoolID) => [records(MedicalEvents, { schoolID })]),
  infirmone: signedIn((_, _school, _id) => [records(MedicalEvents, { _id })]),
  infirmSchoolAdmin: managers((_, schoolID, from, to) => [
    records(MedicalEvents, { schoolID, createdDt: { $gte: from, $lte: to } }),
  ]),
  infirmStd: signedIn((context, _school, id) => [records(MedicalEvents, { studentId: patientOf(context, id)._id })]),
}
