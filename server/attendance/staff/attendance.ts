/*
 * Records who of a school's staff was present or absent on a day, by two routes. An employee
 * registers himself from a position and the office approves that, or the office submits a sheet of
 * marks for the day. Both routes end in recordDay, whose ids are made of employee and day. A
 * submitted sheet also adds an entry to the day's summary, and the number of those entries is the
 * version that absCheckE hands out and absRecordE checks. Reports read the records through
 * recordedDays, which leaves out days outside an employee's service.
 */
import { RoleRecords } from '../../../contract/accounts/kinds.ts'
import { EmployeeDays, Registrations, StaffDays } from '../../../contract/attendance/kinds.ts'
import { staffOffice } from '../../../contract/attendance/roles.ts'
import {
  type AttendType,
  countingOf,
  dayFor,
  forDateOf,
  type ListedEmployee,
  type SchlAbsenceDay,
} from '../../../contract/attendance/staff.ts'
import { type Day, dateOf, dayAt, dayOf, formatDay, isWithin, today } from '../../../contract/days.ts'
import { Employees } from '../../../contract/people/kinds.ts'
import { wasHereOn } from '../../../contract/people/person.ts'
import { kilometresBetween, type Position, readPosition } from '../../../contract/position.ts'
import type { Selector } from '../../../contract/query.ts'
import { Schools } from '../../../contract/setup/kinds.ts'
import type { RecordFrom } from '../../../contract/sources.ts'
import { countBy, groupBy, rounded } from '../../../contract/sums.ts'
import { isAbsent } from '../../core/outgoing/presence.ts'
import { keeping } from '../../core/records/fieldLists.ts'
import type { Records } from '../../core/records/records.ts'
import { type Context, type Handlers, once, only, Refused, staff, wrong } from '../../core/rights/access.ts'
import { writerOf } from '../../core/rights/writer.ts'
import { type Publishers, records } from '../../core/wire/live.ts'
import { begunAt } from '../../core/wire/press.ts'
import { periodOf, refuseFuture, refuseOutdated } from '../days.ts'

const office = only(staffOffice)

/** All who are or were in service. An inactive employee without a date of leaving is none: nobody knows until when to count. */
const employeesOf = (store: Records, schoolID: string): ListedEmployee[] =>
  store
    .find(Employees, { schoolID }, { sort: { teacherID: 1 } })
    .filter(({ status, dol }) => status || dol)
    .map(keeping(['_id', 'teacherID', 'empID', 'teacherName', 'doj', 'dol', 'earlier']))

/**
 * Made of employee and day alone, so an approval and a sheet for the same day address the same
 * record instead of adding a second one.
 */
const dayId = (employee: string, day: Day) => `${employee}-day-${forDateOf(day)}`

/**
 * Judged by the day asked for and not by today: the sheet of a past day still lists who has left
 * since.
 */
export const inService = (store: Records, school: string, day: Day) =>
  employeesOf(store, school).filter(each => wasHereOn(day, each))

/** What was recorded. Nobody is absent on a day on which he wasn't employed, also where that was put right afterwards. */
function recordedDays(store: Records, selector?: Selector<RecordFrom<typeof EmployeeDays>>) {
  // The day records carry only the employee's id, so the dates of service have to be looked up
  // here, whatever the selector asks for.
  const employees = new Map(store.find(Employees).map(each => [each._id, each]))
  return store
    .find(EmployeeDays, selector)
    .filter(({ teacherId, forDate }) => wasHereOn(dayFor(forDate), employees.get(teacherId) ?? {}))
}

/** By their dates. */
const recordedByDate = once(({ store }) => groupBy(recordedDays(store), day => day.forDate))

export const daysOf = (context: Context, { createdDt }: SchlAbsenceDay) =>
  recordedByDate(context).get(forDateOf(createdDt)) ?? []

const summaryId = (school: string, day: Day) => `${school}-staff-${day}`
/**
 * A day without a summary gives an empty list, so a length of 0 means that no sheet was submitted
 * yet.
 */
const submissionsOf = (store: Records, school: string, day: Day) =>
  store.get(StaffDays, summaryId(school, day))?.submitted ?? []

/**
 * One line of a sheet. The _id is the employee's, not that of a day record, and checked means
 * present: recordDay stores its opposite as absence.
 */
interface StaffMark {
  _id: string
  checked: boolean
  attendType?: AttendType
}

export function recordDay(store: Records, schoolId: string, day: Day, mark: StaffMark, at = new Date()) {
  store.put(EmployeeDays, {
    _id: dayId(mark._id, day),
    schoolId,
    teacherId: mark._id,
    forDate: forDateOf(day),
    createdDt: at,
    attendType: mark.attendType,
    absence: !mark.checked,
  })
}

/**
 * Without a list of its own it writes back the submissions already there, so the version stays the
 * same. Only absRecordE passes a longer one.
 */
export const sumUp = (store: Records, schoolID: string, day: Day, submitted = submissionsOf(store, schoolID, day)) =>
  store.put(StaffDays, { _id: summaryId(schoolID, day), schoolID, createdDt: dateOf(day), submitted })

export function register(store: Records, teacherId: string, at: Date, gpsPos: Position, attendType: AttendType) {
  const school = store.need(Schools, store.need(Employees, teacherId).schoolID)
  // A school whose location can't be read still accepts registrations; they just carry no
  // distance.
  const gate = readPosition(school.location)
  return store.put(Registrations, {
    schoolId: school._id,
    teacherId,
    forDate: forDateOf(dayAt(at)),
    createdDt: at,
    attendType,
    gpsPos,
    distFrom: gate && rounded(kilometresBetween(gate, gpsPos)),
    approved: false,
  })
}

/** The sheet of a day on which there was no work, say. What somebody has registered himself, and was approved, stays. */
export function forgetDay(store: Records, { schoolID: schoolId, createdDt }: SchlAbsenceDay) {
  const forDate = forDateOf(createdDt)
  // Only approved registrations are fetched, so one that still waits doesn't keep a day record
  // alive.
  const approved = groupBy(store.find(Registrations, { schoolId, forDate, approved: true }), each => each.teacherId)
  for (const { _id, teacherId } of store.find(EmployeeDays, { schoolId, forDate })) {
    const registered = countingOf(approved.get(teacherId))
    // He is recorded as present with the type he registered, even if the sheet had him absent.
    if (registered)
      recordDay(store, schoolId, dayOf(createdDt), { _id: teacherId, checked: true, attendType: registered.attendType })
    else store.remove(EmployeeDays, _id)
  }
}

export const methods: Handlers = {
  staffAttendReg: staff(({ store, isEmployee, school, connection }, employee, tapped, position, type) => {
    if (!isEmployee(employee)) throw new Refused()
    if (!store.count(RoleRecords, { schoolId: school()._id, attendanceemp: true }))
      throw wrong(
        'Nobody approves this yet. Please ask the school’s office to name who manages the staff’s attendance.',
      )
    // The position is joined to text because readPosition reads text, as it does for the school's
    // location.
    if (!readPosition(position.join())) throw wrong('This position is no place on earth.')
    // The record and the answer both take their day from this one moment, so they can't name
    // different days around midnight.
    const at = begunAt(tapped, connection.pressedAt)
    register(store, employee, at, position, type)
    return `for ${formatDay(dayAt(at))}`
  }),

  staffAttendRegDel: staff(({ store, isEmployee }, id) => {
    const { teacherId, approved } = store.need(Registrations, id)
    if (!isEmployee(teacherId)) throw new Refused()
    // The day record written on approval rests on the registration, and forgetDay looks for it
    // there.
    if (approved) throw wrong("An approved registration can't be deleted.")
    store.remove(Registrations, id)
  }),

  apprAttend: office(({ store }, id) => {
    const { schoolId, teacherId, forDate, attendType, approved } = store.need(Registrations, id)
    // Approving twice must change nothing: a second run would mark him present again over a sheet
    // submitted in the meantime.
    if (approved) return
    const day = dayFor(forDate)
    store.update(Registrations, id, { set: { approved: true } })
    recordDay(store, schoolId, day, { _id: teacherId, checked: true, attendType })
  }),

  attendReCalc: office(({ store, school }, _summary, date) => {
    // A date without recorded days gets no summary.
    if (recordedDays(store, { forDate: forDateOf(date) }).length) sumUp(store, school()._id, dayOf(date))
  }),

  absCheckTEachList: office(({ store }, school) => employeesOf(store, school)),

  absCheckE: office(({ store }, school, day) => {
    refuseFuture(day)
    const forDate = forDateOf(day)
    const recorded = new Map(store.find(EmployeeDays, { forDate }).map(each => [each.teacherId, each]))
    const registered = groupBy(store.find(Registrations, { forDate }), each => each.teacherId)
    // This length is both the flag pCheck and the version: after two submissions the sheet goes
    // out with version "2".
    const { length } = submissionsOf(store, school, day)
    return {
      pCheck: length > 0,
      record: length ? summaryId(school, day) : undefined,
      version: `${length}`,
      aList: inService(store, school, day).map(employee => {
        // A recorded day goes before a registration, even if it has no type; then OnSite is shown.
        // The tick comes from isAbsent instead, which also knows of approved leave.
        const { attendType = 'OnSite' } = recorded.get(employee._id) ?? countingOf(registered.get(employee._id)) ?? {}
        return {
          ...employee,
          attendType,
          checked: !isAbsent(store, employee._id, day),
          ...(registered.size > 0 && { registered: registered.has(employee._id) }),
        }
      }),
    }
  }),

  absRecordE: office((context, school, day, marks, why, _by, version) => {
    refuseFuture(day)
    const { store } = context
    const by = writerOf(context).employee?.key
    if (!by) throw wrong('Not an employee')
    const before = submissionsOf(store, school, day)
    // Compared before anything is written, so a sheet opened before somebody else submitted can't
    // overwrite his.
    refuseOutdated(version, `${before.length}`)
    const reason = why.trim()
    // The first submission needs no reason, each later one does. Blanks alone don't count as one.
    if (before.length && !reason) throw wrong('This day is recorded already. Need to Enter the reason')
    const unmarked = new Set(inService(store, school, day).map(employee => employee._id))
    // Deleting succeeds only once for each id, so a mark for somebody not in service that day, or
    // a second mark for the same employee, refuses the whole sheet. The length is tested first
    // because every() is true of an empty list.
    if (!marks.length || !marks.every(mark => unmarked.delete(mark._id)))
      throw wrong('The employees have changed. Record the attendance again.')
    for (const mark of marks) recordDay(store, school, day, mark)
    // Earlier submissions stay and the new one goes to the end, which raises the version by one,
    // say from "1" to "2".
    sumUp(store, school, day, [...before, { by, at: new Date(), reason }])
  }),

  empAbs: office(({ store }, schoolID, from, to) => {
    const employees = store.find(Employees, { schoolID }, { sort: { teacherID: 1 } })
    const named = ({ teacherID, teacherName }: (typeof employees)[number]) => ({ teacherID, teacherName })
    // Judged as of today, not of the day reported: who was absent in March and has left since
    // appears under tleft for March.
    const stays = (employee: (typeof employees)[number]) =>
      employee.status && isWithin(today(), employee.doj, employee.dol)
    const days = recordedDays(store, { forDate: { $gte: forDateOf(from), $lte: forDateOf(to) } })
    const absences = countBy(
      days.filter(day => day.absence),
      day => day.teacherId,
    )
    // Grouped from all recorded days, not just the absences, so a day with nobody absent still
    // appears. With 20 recorded and 3 of them absent, total is 20 and absence 3.
    const dates = groupBy(days, day => day.forDate)
    return {
      ...periodOf(from, to),
      absDetail2: employees
        .filter(each => absences.has(each._id))
        .map(each => ({ ...named(each), count: absences.get(each._id)! })),
      absDetail: [...dates.keys()].sort().map(forDate => {
        const own = dates.get(forDate)!
        const ids = new Set(own.filter(day => day.absence).map(day => day.teacherId))
        const absent = employees.filter(each => ids.has(each._id))
        return {
          date: formatDay(dayFor(forDate)),
          total: own.length,
          absence: ids.size,
          teacherList: absent.filter(stays).map(named),
          tleft: absent.filter(each => !stays(each)).map(named),
        }
      }),
    }
  }),
}

/**
 * The newest hundred by date, applied to registrations and day records separately.
 */
const latest = { sort: { forDate: -1 }, limit: 100 } as const

export const publications: Publishers = {
  attendReg: staff(({ is, isEmployee }, _school, teacherId) => {
    if (!isEmployee(teacherId) && !is(staffOffice)) throw new Refused()
    return [records(Registrations, { teacherId }, latest), records(EmployeeDays, { teacherId }, latest)]
  }),
  empattend: office(() => [records(StaffDays)]),
  empattendlist: office((_, date) => {
    const forDate = forDateOf(date)
    return [records(Registrations, { forDate }), records(EmployeeDays, { forDate })]
  }),
}
