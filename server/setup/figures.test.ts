/*
 * Checks `figuresOf` on a small school kept in plain arrays, at a fixed moment. The records pass
 * through the contract's own selection, so a wrong condition shows up as a wrong count, and a
 * student of another school must stay out. The expectations go from people and classes to what
 * waits, then to the last seven days.
 */
import { expect, test } from 'vitest'
import type { Cache, Doc } from '../../contract/collections.ts'
import { addDays, dateOf, today } from '../../contract/days.ts'
import { type Selector, select } from '../../contract/query.ts'
import type { School } from '../../contract/setup/school.ts'
import { cacheIn, type Source } from '../../contract/sources.ts'
import { conditionsOf, type Records } from '../core/records/records.ts'
import { figuresOf } from './figures.ts'

test('the figures count this school, what waits in it, and each of the last days', () => {
  const yesterday = new Date('2026-06-02T12:00Z')
  const common = { schoolID: 'GRN', schoolId: 'GRN', school: 'GRN', status: true }
  const leave = { ...common, type: 'studentLeave', cls: 'GRN-5' }
  const marks = ['S1', 'S2', 'S3'].map(_id => ({ _id, checked: _id === 'S2' }))
  // S1 and S3 are unchecked in both lessons, which must give 2 absences for the day and not 4.
  const absence = { ...common, type: 'Absence', classId: 'GRN-5', createdDt: yesterday, marks }
  const studentList = [{ _id: 'S1' }, { _id: 'S3' }]
  const kept: { [C in Cache]?: object[] } = {
    Student: [
      { ...common, _id: 'S1' },
      { ...common, _id: 'S3', studentID: 'S3', status: false },
      { ...common, _id: 'S2', studentID: 'S2' },
      { ...common, studentID: 'S4', doj: dateOf(addDays(today(), 90)) },
      { schoolID: 'OWN', status: true },
    ],
    Classyear: [
      { ...common, _id: 'GRN-5', typeOfClass: 'Main', classDescription: 'Class 5', studentList },
      { ...common, _id: 'GRN-Chess', typeOfClass: 'Club', studentList: [{ _id: 'S2' }], busDriver: ['E1'] },
    ],
    UsrRole: [
      { ...common, parent: true },
      { ...common, admin: true, employee: true },
    ],
    WrkFlw: [
      { ...leave, leaveStatus: 'applied' },
      { ...leave, leaveStatus: 'approved' },
      { ...common, wrkType: 'EnrollA', creationDate: new Date('2026-02-03T09:00') },
      { ...common, wrkType: 'Access', rst: 'Completed' },
    ],
    // Who misses two lessons is absent once.
    ClassOther: [absence, { ...absence, subject: 'Art' }],
    Messages: [
      { ...common, creationDateChg: yesterday },
      { ...common, creationDateChg: yesterday, msgType: 'SMS' },
    ],
    // Of an absence, to three phones.
    AuditLog: [{ ...common, type: 'smsUse', by: 'SMS', count: 3, at: yesterday }],
  }
  const all = (cache: Cache) => (kept[cache] ?? []) as Doc[]
  // The cast hides that only `find` and `get` exist, so a figure that needs another call fails
  // here at run time.
  const records = {
    find: (source: Source, selector: Selector) => select(all(cacheIn(source)), conditionsOf(source, selector)),
    get: (source: Source, id: string) => all(cacheIn(source)).find(each => each._id === id),
  } as unknown as Records

  // Neither the school nor its classes have a year, so the two compare as equal and GRN-5 counts
  // as a class of the current year.
  const { dash, ...figures } = figuresOf(records, { _id: 'GRN' } as School, new Date('2026-06-03T01:00'))
  // S4 counts among the 4 but joins in 90 days, so S1 and S2 are the active ones. S2 is only in
  // the club and therefore unallocated; S3 is inactive yet still on a roll. The club's driver
  // spares it “no staff”.
  expect(figures).toMatchObject({
    studentNos: 4,
    activeStudentNos: 2,
    unallocStudents: [{ studentID: 'S2' }],
    wrongallocStudents: [{ studentID: 'S3' }],
    errorClass: [{ desc: 'Class 5: no staff, no class teacher' }],
    sklUsers: 2,
    sklUsersT: 1,
  })
  expect(dash).toMatchObject({
    sleaveAppr: 1,
    sleave: { 'Class 5': 1 },
    reqAppr: 1,
    reqSince: '2026-02-03',
    reqList: { 'Enrolment Request': 1 },
  })
  expect(dash!.abslist!.map(each => each.count)).toEqual([0, 0, 0, 0, 0, 0, 2])
  // The 3 comes from the `count` of one record, not from the number of records.
  expect(dash!.msg!.at(-1)!.stat).toEqual({ msgs: 2, sms: 3, notifications: 0 })
})
