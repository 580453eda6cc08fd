import { afterAll, describe, expect, it, vi } from 'vitest'
import { checkWrite } from '../../contract/checkWrite.ts'
import { type Cache, collections, type RecordIn } from '../../contract/collections.ts'
import { momentOn } from '../../contract/days.ts'
import { MemoryRecords } from '../core/memory.ts'
import { samples } from '../samples.ts'
import { buildSample } from './sample.ts'

// What the handlers' functions draw by lot or read off the clock is no difference between two samples.
const lots = vi.hoisted(() => ({ drawn: 0 }))
vi.mock('node:crypto', async original => ({
  ...(await original<object>()),
  randomBytes: (size: number) => Buffer.from(String(++lots.drawn).padStart(size, '0')),
}))
afterAll(() => void vi.useRealTimers())

const at = (today: string, size: number) => {
  lots.drawn = 0
  vi.setSystemTime(momentOn(today, '12:00'))
  const store = new MemoryRecords()
  buildSample(store, samples, { today, size })
  const records = new Map((Object.keys(collections) as Cache[]).map(cache => [cache, store.find(cache)]))
  const all = <C extends Cache>(cache: C) => records.get(cache) as RecordIn<C>[]
  return { records, all, has: (cache: Cache, id: string | undefined) => !!store.get(cache, id) }
}

/** The service adds to these what nobody may write. */
const stamped: Cache[] = [
  'Campaign',
  'Classptm',
  'Feedback',
  'SchoolPtm',
  'OneOnOne',
  'OneOnOneStaff',
  'GateRegister',
  'LibBooks',
  'StudentAppr',
  'StudentMed',
  'StudentOther',
  'ClassHomeWork',
  'Classwork',
  'ClassQuizMain',
  'ClassQuizMainDet',
  'ResGallery',
]

describe.each([
  ['2026-05-31', 300, '2025'],
  ['2026-06-01', 300, '2026'],
  ['2027-01-15', 5000, '2026'],
  ['2026-12-31', 7, '2026'],
])('the sample of %s with %i students', (today, size, year) => {
  const { records, all, has } = at(today, size)

  it('holds only what the service would accept, and would keep whole', () => {
    for (const [cache, list] of records)
      for (const record of list) {
        // Their schemas say only what people may write of them.
        if (['Notifications', 'WrkFlw', 'HappyHelp'].includes(cache)) continue
        const { value, problems } = checkWrite(cache, { insert: { ...record } }, undefined)
        expect(problems, `${cache} ${record._id}`).toBeUndefined()
        if (stamped.includes(cache)) continue
        // Only the service's operator closes a school.
        expect(value).toEqual({ insert: { ...record, blocked: undefined } })
      }
    // Thousands of records take their time on a busy machine.
  }, 60_000)

  it('has a school year that fits the calendar', () => {
    expect(all('School').every(school => school.currYear === year)).toBe(true)
    expect(all('Classyear').some(each => each._id === `GRN-${year}-5-A`)).toBe(true)
  })

  it('spreads its students over the classes', () => {
    expect(all('Student').filter(each => each.schoolID === 'GRN')).toHaveLength(size)
    const main = all('Classyear').filter(each => each.schoolID === 'GRN' && each.typeOfClass === 'Main')
    const sizes = main.map(each => each.studentList!.length)
    expect(main).toHaveLength(12)
    if (size > 100) expect(Math.max(...sizes) - Math.min(...sizes)).toBeLessThan(3)
  })

  it('names only records that exist', () => {
    for (const { _id, studentList, classTeacher, subList, termList, busStop } of all('Classyear')) {
      for (const each of studentList ?? []) expect(has('Student', each._id), `${_id} ${each._id}`).toBe(true)
      for (const each of classTeacher ?? []) expect(has('Teacher', each._id), `${_id} ${each._id}`).toBe(true)
      for (const each of [...(subList ?? []), ...(termList ?? [])]) expect(has('SchoolOther', each._id)).toBe(true)
      for (const each of subList ?? []) expect(has('Teacher', `GRN-${each.teacherId}`)).toBe(true)
      for (const each of busStop ?? []) expect(has('SchoolOther', each.id)).toBe(true)
    }
    for (const role of all('UsrRole')) {
      expect(has('Users', role.userId)).toBe(true)
      const students = [...(role.parentOf ?? []), ...(role.studentId ? [role.studentId] : [])]
      for (const id of students) expect(has('Student', `${role.schoolId}-${id}`)).toBe(true)
      if (role.employeeId) expect(has('Teacher', `${role.schoolId}-${role.employeeId}`)).toBe(true)
      for (const id of [...(role.primaryApproverOf ?? []), ...(role.driverOf ? [role.driverOf] : [])])
        expect(has('Classyear', id)).toBe(true)
    }
  })
})

it('is the same at every fresh start', () => {
  expect(at('2026-06-01', 300).records).toEqual(at('2026-06-01', 300).records)
})

it('has the people whom its sign-ins promise', () => {
  const { all } = at('2026-06-01', 300)
  const roleOf = (name: string) => all('UsrRole').find(role => role.userId === `user-${name}`)
  const classesOf = (id: string) =>
    all('Student')
      .find(each => each.studentID === id)!
      .currClasses!.map(each => each.cls)
  const asha = all('Teacher').find(each => each.teacherID === roleOf('teacher')!.employeeId)!
  expect(asha.teacherName).toBe('Asha Sundaram')
  expect(asha.clsList!.map(each => [each.cls, each.role])).toEqual([
    ['4-A', 'Teacher'],
    ['5-A', 'Class-Teacher'],
    ['5-B', 'Teacher'],
  ])
  expect(roleOf('parent')!.parentOf!.map(id => classesOf(id)[0])).toEqual(['5-A', '2-A', '8-A'])
  expect(classesOf(roleOf('student')!.studentId!)[0]).toBe('5-A')
  expect(roleOf('newcomer')).toBeUndefined()
})
