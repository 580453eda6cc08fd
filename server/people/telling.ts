import { management } from '../../contract/access.ts'
import { formatDay } from '../../contract/days.ts'
import { needsOf } from '../../contract/health/needs.ts'
import { infirmary } from '../../contract/health/roles.ts'
import { mainAmong } from '../../contract/people/mainClass.ts'
import { studentCalled } from '../../contract/people/names.ts'
import type { Student } from '../../contract/people/student.ts'
import { familyOf, holdersOf, notify, staffOf } from '../core/outgoing/notify.ts'
import type { Records } from '../core/records/records.ts'
import type { Context } from '../core/rights/access.ts'
import { signatureOf } from '../core/rights/writer.ts'

/** Who hears of a change on a student's record. */

/** Whoever has changed a record knows it. */
export function tellOthers(
  { everything: store, asker }: Context,
  { _id, schoolID }: Student,
  to: string[],
  text: string,
) {
  const others = to.filter(userId => userId !== asker.userId)
  notify(store, others, { schoolId: schoolID, text, opens: { page: 'student', student: _id } })
}

const classTeachers = (store: Records, { currClasses }: Student) =>
  staffOf(store, mainAmong(currClasses)?.classId ?? '')

/** What classmates read is seen by no approver. */
export function tellOfFamilysWords(context: Context, student: Student, before: Student) {
  const { everything: store } = context
  const { _id } = student
  if (!context.isOwnStudent(_id)) return
  const name = studentCalled(student)
  const words = (['aboutYou', 'yourInterests'] as const).flatMap(field =>
    student[field] && student[field] !== before[field] ? `“${student[field]}”` : [],
  )
  if (words.length)
    tellOthers(
      context,
      student,
      classTeachers(store, student),
      `Classmates now read about ${name}: ${words.join(', ')}`,
    )
  if (student.picture && student.picture !== before.picture)
    tellOthers(context, student, classTeachers(store, student), `The family has changed the photo of ${name}.`)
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
  if (!asker.userId) return
  const by = signatureOf(store, asker.userId)
  const name = studentCalled(student)
  const parents = familyOf(store, _id, 'parent')
  const [was, now] = [before, student].map(each => {
    const { details } = needsOf(each, [])
    return details ? `“${details}”` : 'nothing'
  })
  if (was !== now) {
    const text = `${by} has changed the allergies and needs of ${name}: it said ${was}, and now says ${now}.`
    const caring = [...classTeachers(store, student), ...holdersOf(store, schoolID, infirmary)]
    tellOthers(context, student, [...parents, ...caring], text)
  }
  if (is(management)) return
  const said = (value: Student['dob'] | string) => (value instanceof Date ? formatDay(value) : (value ?? 'nothing'))
  const renamed = identity.flatMap(([field, called]) =>
    said(student[field]) === said(before[field])
      ? []
      : `${called} from ${said(before[field])} to ${said(student[field])}`,
  )
  if (renamed.length)
    tellOthers(
      context,
      student,
      holdersOf(store, schoolID, ['admin']),
      `${by} has changed on the school’s record of ${name}: ${renamed.join(', ')}.`,
    )
  const moved = wayHome.flatMap(([field, called]) => (student[field] === before[field] ? [] : called))
  if (moved.length) {
    const rides = currClasses?.some(each => each.type === 'BusRoute')
    const bus = rides ? holdersOf(store, schoolID, ['gpsadmin']) : []
    const text = `${by} has changed on the school’s record of ${name}: ${moved.join(', ')}.`
    tellOthers(context, student, [...parents, ...bus], text)
  }
}
