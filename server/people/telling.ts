/*
 * Compares a student's record before and after a change and writes to those who rely on what has
 * changed. One function handles what a family writes for classmates, the other what parents,
 * office, infirmary and bus service go by. Both need the two states of the record, and both send
 * through one helper, which leaves out whoever made the change.
 */
import { management } from '../../contract/access.ts'
import { formatDay } from '../../contract/days.ts'
import { needsOf } from '../../contract/health/needs.ts'
import { infirmary } from '../../contract/health/roles.ts'
import { mainAmong } from '../../contract/people/mainClass.ts'
import type { Student } from '../../contract/people/student.ts'
import { familyOf, holdersOf, notify, type StudentNotice, staffOf } from '../core/outgoing/notify.ts'
import type { Records } from '../core/records/records.ts'
import type { Context } from '../core/rights/access.ts'
import { signatureOf } from '../core/rights/writer.ts'

/** Who hears of a change on a student's record. */

export const tellOthers = (store: Records, student: Student, to: string[], text: StudentNotice['text']) =>
  notify(store, to, { student, text, opens: { page: 'student' }, but: [store.by?.asker.userId] })

/**
 * Only the main class counts here: teachers of the student's other classes aren't told.
 */
const classTeachers = (store: Records, { currClasses }: Student) =>
  staffOf(store, mainAmong(currClasses)?.classId ?? '')

/** What classmates read is seen by no approver. */
export function tellOfFamilysWords(context: Context, student: Student, before: Student) {
  const { everything: store } = context
  const { _id } = student
  if (!context.isOwnStudent(_id)) return
  const teachers = classTeachers(store, student)
  // Only new words are told. A text that was emptied gives nothing, and so does one that was saved
  // unchanged.
  const words = (['aboutYou', 'yourInterests'] as const).flatMap(field =>
    student[field] && student[field] !== before[field] ? `“${student[field]}”` : [],
  )
  if (words.length)
    tellOthers(store, student, teachers, child => `Classmates now read about ${child}: ${words.join(', ')}`)
  // The photo has its own message, so one save may send two.
  if (student.picture && student.picture !== before.picture)
    tellOthers(store, student, teachers, child => `The family has changed the photo of ${child}.`)
}

/** By these the office finds a record, and writes letters and certificates. */
const identity = [
  ['studentName', 'the name'],
  ['dob', 'the date of birth'],
  ['admissionNo', 'the admission number'],
  ['address', 'the address'],
] as const

/** By these the school finds the way home. */
const wayHome = [
  ['address', 'the address'],
  ['loc', 'the place on the map'],
  ['modeTransport', 'the way to school'],
] as const

/** Parents and school go by these: whoever changes them, the others hear of it. */
export function tellOfReliedOn(context: Context, student: Student, before: Student) {
  const { everything: store, asker, is } = context
  const { _id, schoolID, currClasses } = student
  // The messages name who made the change, so without a user id there is nothing to sign them
  // with.
  if (!asker.userId) return
  const by = signatureOf(store, asker.userId)
  const parents = familyOf(store, _id, 'parent')
  // Both states are turned into the words of the message and compared as such: from no details to
  // “nuts” it reads “nothing” and then “nuts”.
  const [was, now] = [before, student].map(each => {
    const { details } = needsOf(each, [])
    return details ? `“${details}”` : 'nothing'
  })
  if (was !== now) {
    const text = (child: string) =>
      `${by} has changed the allergies and needs of ${child}: it said ${was}, and now says ${now}.`
    // This goes out before the check for management below, so allergies and needs are told whoever
    // changed them.
    const caring = [...classTeachers(store, student), ...holdersOf(store, schoolID, infirmary)]
    tellOthers(store, student, [...parents, ...caring], text)
  }
  // What management itself changes in the rest of the record is told to nobody from here on.
  if (is(management)) return
  // Dates are compared as written days, because two Date objects for one day are never equal by
  // ===. A missing value reads "nothing".
  const said = (value: Student['dob'] | string) => (value instanceof Date ? formatDay(value) : (value ?? 'nothing'))
  const renamed = identity.flatMap(([field, called]) =>
    said(student[field]) === said(before[field])
      ? []
      : `${called} from ${said(before[field])} to ${said(student[field])}`,
  )
  const changed = (what: string[]) => (child: string) =>
    `${by} has changed on the school’s record of ${child}: ${what.join(', ')}.`
  if (renamed.length) tellOthers(store, student, holdersOf(store, schoolID, ['admin']), changed(renamed))
  // The address is in both lists, so a new one may send two messages: one to the office with the
  // old and new value, one to the parents that only names it.
  const moved = wayHome.flatMap(([field, called]) => (student[field] === before[field] ? [] : called))
  if (moved.length) {
    // Those in charge of the buses hear of it only if one of the student's present classes is a
    // bus route.
    const rides = currClasses?.some(each => each.type === 'BusRoute')
    const bus = rides ? holdersOf(store, schoolID, ['gpsadmin']) : []
    tellOthers(store, student, [...parents, ...bus], changed(moved))
  }
}
