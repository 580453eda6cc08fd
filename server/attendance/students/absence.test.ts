/*
 * Checks that a day of absence comes out the same in reports, charts, dashboard and diary, and
 * that the driver's view of who is at school fits the roll calls. The tests share one sample
 * school and its store: taken replaces the roll calls of yesterday through the real handler, and
 * told gathers what each place then says. Since the store keeps its changes from test to test, the
 * one that takes the child out of its class stands last.
 */
import { describe, expect, it } from 'vitest'
import type { StudentAbsences } from '../../../contract/attendance/calls.ts'
import { AbsenceNotes, AttendanceDays } from '../../../contract/attendance/kinds.ts'
import { marked } from '../../../contract/attendance/records.ts'
import type { ColumnChart } from '../../../contract/charts.ts'
import { Classes } from '../../../contract/classes/kinds.ts'
import { presentIn } from '../../../contract/classes/stays.ts'
import { addDays, dateOf, formatDay, today } from '../../../contract/days.ts'
import { Students } from '../../../contract/people/kinds.ts'
import { Schools } from '../../../contract/setup/kinds.ts'
import { sum } from '../../../contract/sums.ts'
import { Passages } from '../../../contract/transport/kinds.ts'
import { changeMembership } from '../../classes/members/membership.ts'
import { figuresOf } from '../../setup/figures.ts'
import { sampleSchool } from '../../testing.ts'
import { whereabouts } from './whereabouts.ts'

const { store, as, classNamed } = sampleSchool()

const day = addDays(today(), -1)
/**
 * Looked up at each use, as are the class's children: once a child has left, child() returns
 * another one.
 */
const classId = () => classNamed('5')._id
const child = () => presentIn(store.need(Classes, classId())).at(-1)!._id!

/** The class's attendance of that day is all that the school has: for each lesson, whether the child came. */
async function taken(lessons: Record<string, boolean>) {
  await store.change(() => {
    // Roll calls and passages of the whole school go, so that the school's totals can only come
    // from this child.
    for (const kind of [AttendanceDays, Passages]) for (const { _id } of store.find(kind)) store.remove(kind, _id)
    for (const { _id } of store.find(AbsenceNotes, { studentID: child() })) store.remove(AbsenceNotes, _id)
  })
  const { call } = await as('attendance')
  // The lessons are called one after another in the order in which the case lists them. That order
  // is part of the case: a lesson after the day's roll makes the child late, while a roll after
  // the lesson corrects it.
  for (const [lesson, checked] of Object.entries(lessons)) {
    await call('absRecord', 'GRN', classId(), day, [marked(child(), checked)], lesson, 'None')
  }
}

/** What every report says of the child's absence, or of the school's where it alone was marked. */
async function told() {
  const { call } = await as('principal')
  const { studentID } = store.need(Students, child())
  const report = (await call('schlAbs5', 'GRN', day, day, classId())).absDetail2 ?? []
  const { charts } = (await call('stdAbs', child())) as StudentAbsences
  // A column begins with its name, and the figures follow from the second entry on.
  const family = (charts?.[0]?.data as ColumnChart['data'] | undefined)?.columns.find(([name]) => name === 'Absence')
  const named = formatDay(day, 'DD-MMM')
  // Nobody else was marked, so the school's and the dashboard's counts must equal the child's own.
  return {
    report: report.find(each => each.studentID === studentID)?.count,
    family: sum((family?.slice(1) ?? []) as number[], each => each),
    school: (await call('schlAbs')).day1.find(each => each.day === named)?.count,
    dashboard: figuresOf(store, store.need(Schools, 'GRN')).dash!.abslist!.at(-1)!.count,
    diary: (await call('absCheckToday', 'GRN', classId(), dateOf(day))).aids.includes(child()),
  }
}
/**
 * The diary is left out, since it says yes or no and not how much.
 */
const all = (days: number) => ({ report: days, family: days, school: days, dashboard: days })

describe('a day of absence is the same everywhere', () => {
  // Without a roll of the day each lesson is an equal part, so two missed of three give 0.67. With
  // one, only halves count: for a late child gone at noon, the first half counts as attended and
  // the second as missed, which gives 0.5.
  it.each<[string, Record<string, boolean>, days: number]>([
    ['no lesson is attended', { 'First Lesson': false, 'Second Lesson': false }, 1],
    ['one of three lessons is attended', { English: true, Hindi: false, Science: false }, 0.67],
    ['both halves are missed', { 'First Half': false, 'Second Half': false }, 1],
    ['half of it is missed', { 'First Half': false, 'Second Half': true }, 0.5],
    ['the child came at noon', { 'All Day': false, 'Second Half': true }, 0.5],
    [
      'both halves are attended, and one lesson is missed',
      { 'First Half': true, 'Second Half': true, Hindi: false },
      0,
    ],
    [
      'the first half is missed, a lesson is attended, and the second half isn’t called',
      { 'First Half': false, Hindi: true },
      0.5,
    ],
    ['the child came after the day’s roll', { 'All Day': false, Hindi: true }, 0],
    ['the day’s roll was corrected after a lesson', { Hindi: true, 'All Day': false }, 1],
    [
      'the child came after the day’s roll, and was gone at noon',
      { 'All Day': false, Hindi: true, 'Second Half': false },
      0.5,
    ],
    ['one lesson is missed, and the second half isn’t called', { 'First Half': true, Hindi: false }, 0],
  ])('where %s', async (_, lessons, days) => {
    await taken(lessons)
    // The diary lists the child only if the whole day was missed.
    expect(await told()).toEqual({ ...all(days), diary: days === 1 })
  })
})

it('has nobody absent all day who came late, or at noon, and says so on the page that the news of it opens', async () => {
  const { call } = await as('principal')
  const page = async () => {
    const answer = (await call('stdAbs', child())) as StudentAbsences
    return answer.alist?.map(each => each.subject) ?? []
  }
  await taken({ 'All Day': false })
  expect(await page()).toEqual(['All Day'])
  const place = { schoolId: 'GRN', studentId: child(), classId: classId(), recordDt: day }
  // Made after the roll was called, though for the same day, so it turns the absence into
  // lateness.
  const came = { type: 'OthPick', createdDt: new Date(), info: 'Came to class: Mother', creationId: 'x' } as const
  await store.change(() => store.put(Passages, { ...place, ...came }))
  expect([await page(), await told()]).toEqual([[], { ...all(0), diary: false }])
  // Taking the roll anew also removes the passage, so only the second half's mark shows that the
  // child came.
  await taken({ 'All Day': false, 'Second Half': true })
  expect(await page()).toEqual(['First Half'])
})

// The last word isn't always what counts: a first half marked absent after the second was attended
// corrects the morning, and the child is still at school.
it.each<[string, Record<string, boolean>, boolean]>([
  ['the child came at noon, and then the morning was corrected', { 'Second Half': true, 'First Half': false }, true],
  ['the roll was corrected after a lesson', { Hindi: false, 'All Day': true }, true],
  ['the child came for a lesson', { 'All Day': false, Hindi: true }, true],
  ['the child was gone before the last lesson', { 'All Day': true, Hindi: false }, false],
  ['the child went home at noon', { 'All Day': true, 'Second Half': false }, false],
])('tells the driver who is at school now, where %s', async (_, taking, isThere) => {
  await taken(taking)
  // Only isAtSchool is compared; whatever else whereabouts tells is left open.
  expect(whereabouts(store, new Set([child()]), day)(child())).toMatchObject({ isAtSchool: isThere })
})

it('has nobody absent on a day after the last one, though it was entered late', async () => {
  await taken({ 'All Day': false })
  // Kept before the change, because child() would name somebody else afterwards.
  const absent = child()
  // The roll of that day was taken before the leaving was entered, so its mark has to stop
  // counting afterwards.
  await store.change(() => changeMembership(store, rolls => rolls.leave(classId(), absent, day)))
  const { call } = await as('principal')
  expect(await call('stdAbs', absent)).toEqual([])
  expect((await call('schlAbs')).day1.at(-1)?.count).toBe(0)
  // The total is 0 as well, since the only child that was marked no longer belongs to the class on
  // that day.
  for (const { alist } of [await call('absCheckToday', 'GRN', classId(), dateOf(day)), await call('clsAbs', classId())])
    expect(alist[0]).toMatchObject({ total: 0, absence: 0 })
})
