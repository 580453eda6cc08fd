/*
 * Runs the ordering of uniforms and the keeping of students' measurements. The rules decide who
 * may read and write orders, fill in the fields a sender may not set, and pass changes on to
 * tellOfOrder, which informs tailors and family. The methods return tables, or read and store
 * measures: dressed first settles whether the asker may deal with the student, measuresIn checks
 * the values, and keepMeasures stores them.
 */
import { dayAt, formatDay } from '../../contract/days.ts'
import { Measurements, UniformItems, UniformOrders } from '../../contract/fees/kinds.ts'
import { tailors } from '../../contract/fees/roles.ts'
import {
  longestMeasure,
  type Measure,
  measures,
  type StudentUniformOrder,
  sizesOf,
  takesOrders,
  wireKey,
} from '../../contract/fees/uniform.ts'
import { Students } from '../../contract/people/kinds.ts'
import { mainAmong } from '../../contract/people/mainClass.ts'
import { studentCalled } from '../../contract/people/names.ts'
import type { Student } from '../../contract/people/student.ts'
import { compare } from '../../contract/query.ts'
import { groupBy, sum } from '../../contract/sums.ts'
import { defined } from '../classes/members/stays.ts'
import {
  type Column,
  heading,
  lines,
  markupOf,
  paragraph,
  subheading,
  table,
  unbroken,
} from '../core/outgoing/markup.ts'
import { familyOf, holdersOf, notify, notifyFamilies } from '../core/outgoing/notify.ts'
import { takeBackNews } from '../core/outgoing/told.ts'
import type { Records } from '../core/records/records.ts'
import { type Context, type Handlers, only, Refused, signedIn, wrong } from '../core/rights/access.ts'
import { familyFinds } from '../core/rights/features.ts'
import { rule } from '../core/rights/rules.ts'
import { assertStill } from '../core/rights/writes.ts'
import { type Publishers, records } from '../core/wire/live.ts'

/**
 * Needs no more than a studentKey, so the rules can hand it an order or a measurement as it is.
 */
const familyFindsOrders = (context: Context, { studentKey }: { studentKey: string }) =>
  familyFinds(context, 'uniformOrders', studentKey)

/** The student, for the family and for the tailor. */
function dressed(context: Context, studentKey: string) {
  // An unknown student is refused in the same way as one the asker may not deal with.
  const student = context.store.get(Students, studentKey)
  if (!student || !(context.is(tailors) || familyFindsOrders(context, { studentKey }))) throw new Refused()
  return student
}

const itemOf = ({ store }: Context, { schoolID, code }: StudentUniformOrder) =>
  store.first(UniformItems, { schoolID, code })

/** What a family has to know of its order, which it may have come to fetch. An exchange is a new order, and the end of one. */
function newsOf(order: StudentUniformOrder | undefined, before: StudentUniformOrder | undefined) {
  // Gives false where there is nothing to tell. Removing an order already given is silent, and so
  // is handing out a ready one, while Ready to Deliver back to Open is told. The caller has to
  // rule out an unchanged status, or a ready order would be announced again.
  if (!order) return before?.status !== 'Given' && 'is no longer ordered.'
  if (!before) return 'has been ordered by the school.'
  if (order.status === 'Ready to Deliver') return 'is ready to be fetched.'
  return before.status === 'Ready to Deliver' && order.status !== 'Given' && 'is not ready to be fetched yet.'
}

/** The tailor and the parents learn of what the family orders, and the family when it can be fetched. */
function tellOfOrder(
  context: Context,
  order: StudentUniformOrder | undefined,
  before: StudentUniformOrder | undefined,
) {
  const { store, everything } = context
  // After a removal only before is there, so the texts are drawn from it, and the notice has no
  // record to be about.
  const { _id: id, schoolID: schoolId = '', studentKey, code, desc = code, sizes } = (order ?? before)!
  const about = order && { cache: UniformOrders.cache, id }
  const isByTailor = context.is(tailors)
  // Who keeps it ready or pays for it may count on what another of the family has ordered or taken back.
  if (!isByTailor && !(order && before)) {
    const text = (child: string) => `“${desc}” ${order ? 'has been ordered' : 'is no longer ordered'} for ${child}.`
    const notice = { student: store.need(Students, studentKey), text, about, but: [context.asker.userId] }
    const tell = (to: string[], page: 'uniforms' | 'uniform') =>
      notify(everything, to, { ...notice, opens: { page, record: id } })
    tell(holdersOf(everything, schoolId, ['tailor']), 'uniforms')
    tell(familyOf(everything, studentKey, 'parent'), 'uniform')
  }
  // From here on only a tailor's act counts, and only if the status changed: a new delivery date
  // alone tells nobody. A new or removed order passes, as its other side has no status.
  if (!isByTailor || order?.status === before?.status) return
  // Earlier news is taken back even when nothing follows it, so that no call to fetch the piece
  // outlasts its being given.
  takeBackNews(everything, id)
  const news = newsOf(order, before)
  if (news)
    notifyFamilies(everything, [studentKey], {
      schoolId,
      text: `“${desc}”, size ${sizes}, ${news}`,
      opens: { page: 'uniform', record: id },
      about,
    })
}

/**
 * Tailors may change just the status and the two dates of an order. A family has no update at all:
 * it can order, and take back while the status is Open.
 */
export const rules = [
  rule(UniformItems, { read: 'signedIn', write: tailors, unique: 'code', fixed: ['code'] }),

  rule(UniformOrders, {
    read: [{ who: tailors }, { who: 'signedIn', if: familyFindsOrders }],
    insert: [{ who: tailors }, { who: 'signedIn', if: familyFindsOrders }],
    update: [{ who: tailors, fields: ['status', 'delvDt', 'compDt'] }],
    remove: [
      { who: tailors },
      { who: 'signedIn', if: (context, order) => familyFindsOrders(context, order) && order.status === 'Open' },
    ],
    check(context, order, before) {
      // An order on record is checked for status and date alone, so it can be finished even when
      // its piece or size has since been withdrawn.
      if (before) {
        if (!order.status || !order.delvDt) throw wrong('Date has to be entered')
        return
      }
      if (dressed(context, order.studentKey).schoolID !== order.schoolID) throw new Refused()
      // This stops families only; a tailor can still enter an order.
      if (!context.is(tailors) && !takesOrders(context.school())) throw wrong('The school takes no orders at present.')
      const item = itemOf(context, order)
      if (!item) throw wrong('This piece is no longer offered.')
      if (!sizesOf(item).includes(order.sizes)) throw wrong('This piece does not come in that size.')
    },
    // On a new order these values replace whatever the sender gave. Later, compDt follows the
    // status: it equals delvDt while the order is Given, and is emptied when the status goes back.
    stamp: (context, order, before) =>
      before
        ? { compDt: order.status === 'Given' ? order.delvDt : undefined }
        : {
            desc: itemOf(context, order)?.desc,
            status: 'Open' as const,
            entryDt: new Date(),
            delvDt: undefined,
            compDt: undefined,
          },
    follow: tellOfOrder,
  }),

  rule(Measurements, { read: [{ who: tailors }, { who: 'signedIn', if: familyFindsOrders }] }),
]

export const measurementId = (studentKey: string) => `${studentKey}-measure`

/** The measures that are given, in centimetres. `null` takes one back. */
export const measuresIn = (given: (measure: Measure) => unknown) =>
  measures.flatMap((measure): [Measure, number | undefined][] => {
    const value = given(measure)
    if (value === undefined || value === '') return []
    if (value === null) return [[measure, undefined]]
    // The range is tested and then negated, so that a text such as abc is caught too: it becomes
    // NaN, for which the comparisons are false. Both 0 and longestMeasure itself are allowed.
    if (!(Number(value) >= 0 && Number(value) <= longestMeasure)) throw wrong(`${value} is no measure in centimetres.`)
    return [[measure, Number(value)]]
  })

/** The other measures stay as they were. */
export function keepMeasures(
  store: Records,
  student: Student,
  taken: readonly (readonly [Measure, number | undefined])[],
  at = new Date(),
) {
  const _id = measurementId(student._id)
  // Later entries win, so an undefined in taken covers the stored value, which is how a measure is
  // taken back. Below, whose comes after them, so that neither can alter the record's id or
  // student.
  const all = { ...store.get(Measurements, _id), ...Object.fromEntries(taken) }
  const whose = { _id, schoolID: student.schoolID, studentKey: student._id }
  store.put(Measurements, { ...defined(all), ...whose, createdDt: at })
}

const classOf = (student: Student) => mainAmong(student.currClasses)?.cls ?? ''

const studentsOf = (store: Records, schoolID: string) =>
  store
    .find(Students, { schoolID })
    .sort(
      (one, other) => compare(classOf(one), classOf(other)) || compare(one.studentName ?? '', other.studentName ?? ''),
    )

const whose: Column<{ student: Student }>[] = [
  ['Student Id', row => row.student.studentID],
  ['Name', row => studentCalled(row.student)],
  ['Class', row => unbroken(classOf(row.student))],
]

/**
 * Adds up orders of the same code and size: 2 for one student and 1 for another make one row of 3.
 * The description comes from the first order of the group.
 */
function toSupply(orders: StudentUniformOrder[]) {
  const waiting = orders.filter(order => order.status !== 'Given')
  const pieces = [...groupBy(waiting, order => `${order.code} ${order.sizes}`)].sort(([a], [b]) => compare(a, b))
  return table(
    pieces.map(([, alike]) => ({ ...alike[0]!, count: sum(alike, order => Number(order.nosReq)) })),
    [
      ['Dress Code', row => row.code],
      ['Description', row => row.desc],
      ['Size', row => row.sizes],
      ['Nos', row => row.count],
    ],
  )
}

export const methods: Handlers = {
  getUniformDet: signedIn(({ store, school }) => {
    const { _id: schoolID, orderOpenDt, orderCloseDt } = school()
    return markupOf(
      orderOpenDt && orderCloseDt && paragraph(`Orders: ${formatDay(orderOpenDt)} to ${formatDay(orderCloseDt)}`),
      table(store.find(UniformItems, { schoolID }, { sort: { code: 1 } }), [
        ['Piece', item => lines([item.code, item.desc])],
        ['Sizes', item => sizesOf(item).join(', ')],
        ['For', item => item.applicableFor],
      ]),
    )
  }),

  getMeasure: signedIn((context, studentKey) => {
    // A measure that was not taken goes out as 0, and a student without a record gets zeros
    // throughout and no dt. A form sent back untouched may therefore hold nothing but zeros.
    const taken = context.store.get(Measurements, measurementId(dressed(context, studentKey)._id))
    const measure = Object.fromEntries(measures.map(each => [wireKey(each), taken?.[each] ?? 0]))
    return { measure: { ...measure, measure15: 0 }, dt: taken?.createdDt }
  }),

  addMeasure: signedIn((context, values, studentKey, _now, _school, was) => {
    const student = dressed(context, studentKey)
    // Where the sender says what was there before, only measures named in was are taken up, and
    // others among the values are ignored.
    const taken = measuresIn(measure => (was && !(measure in was) ? undefined : values[wireKey(measure)]))
    const known = context.store.get(Measurements, measurementId(studentKey))
    assertStill(context, known, was)
    // Where all values are right, today's date says so. Zeros alone are no measures.
    if (known || taken.some(([, value]) => value)) keepMeasures(context.store, student, taken)
  }),

  dresssumm: only(tailors)(({ store }, { school: schoolID }) => {
    const orders = store.find(UniformOrders, { schoolID })
    const byStudent = groupBy(orders, order => order.studentKey)
    // Going through the sorted students puts the orders in order of class and name. Students
    // without orders add no rows.
    const rows = studentsOf(store, schoolID).flatMap(
      student => byStudent.get(student._id)?.map(order => ({ ...order, student })) ?? [],
    )
    // An unfinished order of a student who has left stays in the first table, shown for example as
    // "Open, has left", but does not count towards what is still to be given.
    return markupOf(
      heading('Studentwise Uniform Orders'),
      table(rows, [
        ...whose,
        ['Dress Code', row => row.code],
        ['Description', row => row.desc],
        ['Size', row => row.sizes],
        ['Nos', row => Number(row.nosReq)],
        ['Entered', row => row.entryDt && unbroken(formatDay(dayAt(row.entryDt)))],
        ['Status', row => (row.student.status || row.status === 'Given' ? row.status : `${row.status}, has left`)],
        ['Delivery', row => unbroken(formatDay(row.delvDt))],
      ]),
      subheading('Still to be given'),
      toSupply(rows.filter(row => row.student.status)),
    )
  }),

  measuresumm: only(tailors)(({ store }, { school: schoolID }) => {
    // Students who have left are dropped before counting, so both numbers in the paragraph leave
    // them out. taken is undefined for those not yet measured.
    const rows = studentsOf(store, schoolID)
      .filter(student => student.status)
      .map(student => ({ student, taken: store.get(Measurements, measurementId(student._id)) }))
    type Row = (typeof rows)[number]
    return markupOf(
      heading('Studentwise Measurements (cm)'),
      paragraph(`${rows.filter(row => row.taken).length} of ${rows.length} students are measured.`),
      table(rows, [
        ...whose,
        ['Date', ({ taken }) => (taken ? unbroken(formatDay(dayAt(taken.createdDt))) : 'Not measured')],
        ...measures.map((measure): Column<Row> => [measure.toLowerCase(), row => row.taken?.[measure]]),
      ]),
    )
  }),
}

/**
 * dressed throws before any records are named, so extras are published only to tailors and the
 * student's family.
 */
export const publications: Publishers = {
  studentextra: signedIn((context, _school, studentKey) => [
    records('StudentExtra', { studentKey: dressed(context, studentKey)._id }),
  ]),
  studentmeasure: only(tailors)((_, schoolID) => [records(Measurements, { schoolID })]),
}
