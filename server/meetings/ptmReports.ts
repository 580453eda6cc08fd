/*
 * Turns attendance records of parent-teacher meetings into a report on one meeting and a history
 * of one student. ptmrep loads a meeting's records, sorts them by class, and draws the charts, the
 * totals and the remarks from that one list. ptmStdDet goes the other way, from one student's
 * records to the meetings they belong to, deleted ones included. Both rely on hasAttended having
 * three answers, true, false, and undefined for nothing recorded, which must not be merged.
 */
import { isWithin } from '../../contract/days.ts'
import { DeletedPtms, PtmAttendances, Ptms } from '../../contract/meetings/kinds.ts'
import {
  hasAttended,
  type PtmHistoryEntry,
  type PtmReport,
  ptmFigures,
  type Relative,
  type SchoolPtmMeeting,
  type SchoolPtmAttendance as Visit,
} from '../../contract/meetings/ptm.ts'
import { Employees, Students } from '../../contract/people/kinds.ts'
import { studentCalled } from '../../contract/people/names.ts'
import type { Student } from '../../contract/people/student.ts'
import { compare } from '../../contract/query.ts'
import { countBy, groupBy, sum } from '../../contract/sums.ts'
import { coloured, columnChart, columnPie } from '../core/outgoing/charts.ts'
import { askersClock } from '../core/outgoing/clock.ts'
import type { Records } from '../core/records/records.ts'
import { type Context, type Handlers, managers, signedIn } from '../core/rights/access.ts'
import { isOver } from './ptm.ts'

/**
 * The order matters: outcomeOf picks by position, and ptmrep hands the list on as the keys to
 * group and count by.
 */
const outcomes = ['Attended', 'Not attended', 'Not recorded'] as const
const colours = { Attended: '#1f9d68', 'Not attended': '#c0392b', 'Not recorded': '#94a3b8' }
/**
 * The answer is made into text and used as a key, so undefined finds an entry of its own; a plain
 * truth test would merge it with false.
 */
const outcomeOf = (visit: Visit) =>
  ({ true: outcomes[0], false: outcomes[1], undefined: outcomes[2] })[`${hasAttended(visit)}`]
/** A guardian's name says it as well as the tick. */
const came = (visit: Visit, ...all: Relative[]) =>
  hasAttended(visit) && all.every(one => visit.whoAttend?.includes(one) || (one === 'Guardian' && visit.guardian))

/** What one student adds to each figure. */
const figures: Record<(typeof ptmFigures)[number], (visit: Visit) => number | boolean | undefined> = {
  // Answers may be numbers, booleans or undefined, since ptmrep converts them before adding up.
  Students: () => 1,
  Attended: hasAttended,
  'Not attended': visit => hasAttended(visit) === false,
  'Not recorded': visit => hasAttended(visit) === undefined,
  'Father came': visit => came(visit, 'Father'),
  'Mother came': visit => came(visit, 'Mother'),
  'Guardian came': visit => came(visit, 'Guardian'),
  'Both parents came': visit => came(visit, 'Father', 'Mother'),
  "App on Father's Mobile": visit => visit.whoApp?.includes('Father'),
  "App on Mother's Mobile": visit => visit.whoApp?.includes('Mother'),
  "App on Guardian's Mobile": visit => visit.whoApp?.includes('Guardian'),
  // Counts remarks, not families: a visit with three remarks adds 3.
  Remarks: visit => visit.teach?.length,
}

/**
 * || and not ??, because introduction in ptm.ts writes an empty mainClass for a student without a
 * main class.
 */
const classOf = (visit: Visit) => visit.mainClass || 'No class'
const teacherName = (store: Records, { schoolID }: Visit, teacherID: string) =>
  store.get(Employees, `${schoolID}-${teacherID}`)?.teacherName

function remarksIn(store: Records, visits: Visit[], classes: string[]): Pick<PtmReport, 'cteach' | 'teachc'> {
  // One entry per remark, carrying its class and teacher, so that the same list can be grouped
  // both ways below. A teacher who is not found appears under the teacherID.
  const remarks = visits.flatMap(visit =>
    (visit.teach ?? []).map(({ teacherID, remark }) => ({
      cls: classOf(visit),
      teacherID,
      teacherName: teacherName(store, visit, teacherID) ?? teacherID,
      text: `${studentCalled(visit)}: ${remark}`,
    })),
  )
  const texts = (some: typeof remarks) => some.map(each => each.text)
  const byClass = (some: typeof remarks, all?: string[]) => [...groupBy(some, each => each.cls, all)]
  // Two teachers may bear one name.
  const byTeacher = (some: typeof remarks) =>
    [...groupBy(some, each => each.teacherID).values()]
      .map(own => [own[0]!.teacherName, own] as const)
      .sort(([one], [other]) => compare(one, other))
  return {
    cteach: byClass(remarks, classes).map(([cls, some]) => ({
      cls,
      teacher: byTeacher(some).map(([teacherName, own]) => ({ teacherName, remark: texts(own) })),
    })),
    teachc: byTeacher(remarks).map(([teacherName, own]) => ({
      teacherName,
      cls: byClass(own).map(([cls, some]) => ({ cls, remark: texts(some) })),
    })),
  }
}

function attended(context: Context, visit: Visit): Partial<PtmHistoryEntry> {
  const { whoAttend = [], guardian, reportTime, modiBy, teach = [] } = visit
  // whoAttend of Father and Guardian with guardian Uncle gives “Father, Guardian (Uncle)”. With
  // whoAttend empty, filter drops the empty text, and “(Uncle)” has no space before it.
  return {
    ptmattend: true,
    attendedBy: [whoAttend.join(', '), guardian && `(${guardian})`].filter(Boolean).join(' '),
    dt: reportTime ? askersClock(context)(reportTime) : '',
    updby: modiBy ?? '',
    aremark: teach.map(each => ({ ...each, teacherName: teacherName(context.store, visit, each.teacherID) })),
  }
}

/** Without the staff's word, a meeting is missed only when it is over, was held for the class, and the student was at the school. */
const hasMissed = (store: Records, student: Student, meeting: SchoolPtmMeeting, { mainClassID }: Visit) =>
  isOver(meeting) &&
  isWithin(meeting.endDate, student.doj, student.dol) &&
  store.find(PtmAttendances, { pId: meeting._id, mainClassID }).some(hasAttended)

export const methods: Handlers = {
  ptmrep: managers(({ store }, pId) => {
    const { desc } = store.need(Ptms, pId)
    const visits = store.find(PtmAttendances, { pId }).sort((one, other) => compare(classOf(one), classOf(other)))
    // A Set keeps the order of first appearance, so the classes inherit the sort of the visits.
    const classes = [...new Set(visits.map(classOf))]
    const byOutcome = [...groupBy(visits, outcomeOf, outcomes)]
    // The outcomes are all counted over the same classes list, so that their series match when
    // stacked.
    const series = Object.fromEntries(byOutcome.map(([outcome, some]) => [outcome, countBy(some, classOf, classes)]))
    // col2 follows the order of ptmFigures. Number makes true 1 and false 0, and ?? 0 keeps
    // undefined from becoming NaN: three visits answering true, false and undefined give Attended
    // 1.
    return {
      desc,
      skl: coloured(colours, columnPie('donut', countBy(visits, outcomeOf, visits.length ? outcomes : []))),
      cls: coloured(colours, columnChart('bar', series, { stacked: true })),
      col2: ptmFigures.map(name => sum(visits, visit => Number(figures[name](visit) ?? 0))),
      ...remarksIn(store, visits, classes),
    }
  }),

  ptmStdDet: signedIn((context, school, key) => {
    const { store, studentOf } = context
    // The key may be a student's full id or the part after the school: S1001 with school GRN
    // becomes GRN-S1001 when no student has the bare key.
    const student = studentOf(store.get(Students, key) ? key : `${school}-${key}`)
    const visits = new Map(store.find(PtmAttendances, { stdID: student._id }).map(visit => [visit.pId, visit]))
    // Deleted meetings belong here because keepVisits left their records in place. The unary plus
    // turns dates into numbers, and the latest start comes first.
    return [...store.find(Ptms), ...store.find(DeletedPtms)]
      .sort((one, other) => +other.startDate - +one.startDate)
      .flatMap(meeting => {
        const visit = visits.get(meeting._id)
        const cameThere = visit && hasAttended(visit)
        // A recorded false makes an entry at once, an undefined answer only if hasMissed agrees.
        // Both entries hold just ptm and cls, since spreading false or undefined adds nothing.
        if (!visit || (cameThere === undefined && !hasMissed(store, student, meeting, visit))) return []
        return { ptm: meeting.desc, cls: visit.mainClass, ...(cameThere && attended(context, visit)) }
      })
  }),
}
