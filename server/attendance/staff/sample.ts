/*
 * Fills the sample school with staff leave and attendance relative to today. Types and
 * entitlements come first, because approved requests are booked on them; the requests come before
 * the recorded days, which ask isAbsent who was away. Chance and clock times come from the sample
 * that is passed through all the functions.
 */
import { EmployeeLeaves, LeaveTypes, Registrations } from '../../../contract/attendance/kinds.ts'
import { type AttendType, attendTypes, type ListedEmployee } from '../../../contract/attendance/staff.ts'
import type { LeaveStatus } from '../../../contract/attendance/staffLeave.ts'
import { addDays, weekdayOf } from '../../../contract/days.ts'
import { type Position, readPosition } from '../../../contract/position.ts'
import { Schools } from '../../../contract/setup/kinds.ts'
import { isAbsent } from '../../core/outgoing/presence.ts'
import type { Sample } from '../../sample/sample.ts'
import { inService, recordDay, register, sumUp } from './attendance.ts'
import { book, loadYear } from './entitlements.ts'

const school = 'GRN'

const leaveTypes = [
  { code: 'CL', desc: 'Casual leave', numberOfLeave: 12, autoInclude: true },
  { code: 'SL', desc: 'Sick leave', numberOfLeave: 10, autoInclude: true },
  { code: 'EL', desc: 'Earned leave', numberOfLeave: 15, autoInclude: true },
  { code: 'ML', desc: 'Maternity leave', numberOfLeave: 182, autoInclude: false },
  { code: 'STUDY', desc: 'Study leave', numberOfLeave: 5, autoInclude: false },
]

/** The first day counts from today; half a day is the first one's. */
type Request = [type: string, first: number, days: number, reason: string, status: LeaveStatus]

/**
 * All of these go to one teacher, so each needs a different type: ask builds the record's id from
 * employee and type.
 */
const ofTeacher: Request[] = [
  ['SL', -17, 2, 'Fever', 'approved'],
  ['CL', -9, 1, 'Work at the bank', 'rejected'],
  ['EL', 20, 3, 'My sister’s wedding', 'applied'],
]
/**
 * Each of these goes to a different employee, so a type may occur again.
 */
const ofOthers: Request[] = [
  ['CL', -26, 1, 'House-warming', 'approved'],
  ['SL', -12, 3, 'Dengue', 'approved'],
  ['CL', -5, 0.5, 'Passport appointment', 'approved'],
  ['STUDY', -4, 2, 'B.Ed. examination', 'approved'],
  ['EL', -1, 4, 'Visiting my parents', 'approved'],
  ['CL', -3, 1, 'Plans have changed', 'cancelled'],
  ['EL', 6, 10, 'A trip abroad', 'rejected'],
  ['CL', 3, 1.5, 'My son’s annual day', 'applied'],
  ['SL', 8, 2, 'Dental surgery', 'applied'],
  ['Other', 12, 1, 'Election duty', 'applied'],
]

/** A year's leave with some of it taken, four weeks of recorded days, and registrations that wait today. */
export default function staffAttendance(sample: Sample) {
  const { store, today, some } = sample
  // The sample users named here must have a role that is tied to an employee, or this fails.
  const idOf = (username: string) => sample.as(username).asker.role!.alist!.addInfo!.empIdf!
  const employees = inService(store, school, today)
  const teacher = employees.find(each => each._id === idOf('teacher'))!
  const principal = employees.find(each => each._id === idOf('principal'))!
  // Compares by identity, which works because teacher and principal were taken from this same
  // array.
  const others = employees.filter(each => each !== teacher && each !== principal)

  defineLeave(sample, employees)
  for (const request of ofTeacher) ask(sample, teacher, request)
  ask(sample, principal, ['CL', -20, 1, 'A wedding in the family', 'approved'])
  for (const [index, employee] of some(others, ofOthers.length).entries()) ask(sample, employee, ofOthers[index]!)
  // The teacher's EL request only waits and isn't booked, so this adjustment of 2 is what gets
  // booked on that type.
  book(store, { schoolId: school, teacherId: teacher._id, leaveYear: sample.year, leaveType: 'EL' }, 2)

  // Ends with yesterday; today is left to the registrations below.
  for (let offset = -28; offset < 0; offset++)
    recordSchoolDay(sample, offset, [teacher._id, principal._id], idOf('attendance'))
  // Up to six people who aren't absent today register, each with another type while there are
  // types left. Those at index 1, 3 and 5 are approved; 0, 2 and 4 wait.
  for (const [index, { _id }] of some(
    others.filter(each => !isAbsent(store, each._id)),
    6,
  ).entries())
    swipe(sample, _id, 0, attendTypes[index] ?? 'OnSite', index % 2 === 1)
}

function defineLeave({ store, add, year: leaveYear }: Sample, employees: ListedEmployee[]) {
  for (const type of leaveTypes)
    add(LeaveTypes, { _id: `${school}-leave-${type.code}`, schoolID: school, leaveYear, ...type })
  loadYear(store, school, leaveYear, employees)
}

function ask(
  { store, add, at, today, year: leaveYear }: Sample,
  by: ListedEmployee,
  [leaveType, first, effDays, leaveNote, status]: Request,
) {
  // For 1.5 days from offset 3, the end is 3 + 2 − 1 = 4 and the first day is the half one. The
  // request was made three days before it starts, but yesterday at the latest: offset 3 would give
  // 0, so −1 is used.
  const request = add(EmployeeLeaves, {
    _id: `${by._id}-request-${leaveType}`,
    schoolId: school,
    teacherId: by._id,
    teacher: by.teacherName,
    leaveType,
    leaveYear,
    leaveStartDate: addDays(today, first),
    startHalf: !Number.isInteger(effDays),
    leaveEndDate: addDays(today, first + Math.ceil(effDays) - 1),
    endHalf: false,
    effDays,
    leaveNote,
    status,
    creationDate: at(Math.min(first - 3, -1)),
  })
  // The status is written directly, without the approving handler, so the booking that goes with
  // it has to be made here.
  if (status === 'approved') book(store, request)
}

function recordSchoolDay(sample: Sample, offset: number, swiping: string[], by: string) {
  const { store, today, chance, at } = sample
  const day = addDays(today, offset)
  // Weekends get no record.
  if ([0, 6].includes(weekdayOf(day))) return
  for (const { _id } of inService(store, school, day)) {
    // Whoever isn't absent by isAbsent still misses about 2 days in 100 by chance, except those
    // who swipe.
    const checked = !isAbsent(store, _id, day) && (swiping.includes(_id) || chance() > 0.02)
    if (checked && swiping.includes(_id)) swipe(sample, _id, offset, 'OnSite', true)
    recordDay(store, school, day, { _id, checked, attendType: 'OnSite' }, at(offset, '09:30'))
  }
  // Sums up the day once everybody in service on it has been recorded.
  sumUp(store, school, day, [{ by, at: at(offset, '09:30'), reason: '' }])
}

function swipe(sample: Sample, _id: string, offset: number, attendType: AttendType, approved: boolean) {
  const { store, today, chance, at, get } = sample
  const [north, east] = readPosition(get(Schools, school).location)!
  // Strays up to 0.0005 either way for OnSite, and up to 0.05 for other types.
  const stray = () => (chance() - 0.5) * (attendType === 'OnSite' ? 0.001 : 0.1)
  const position: Position = [north + stray(), east + stray()]
  // The minutes run from 30 to 59, so they have two digits without padding.
  const time = at(offset, `07:${30 + Math.floor(chance() * 30)}`)
  const registration = register(store, _id, time, position, attendType)
  // An unapproved registration stays as it is, and no day is recorded from it.
  if (!approved) return
  store.update(Registrations, registration._id, { set: { approved } })
  recordDay(store, school, addDays(today, offset), { _id, checked: true, attendType }, time)
}
