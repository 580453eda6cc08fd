/*
 * Checks who keeps a rank when students leave a class or its year ends, by calling the server as
 * the principal of a sample school. Before each case a class of its own gets a final test and a
 * loaded card called Report. The case then moves the clock, removes a student or finishes the
 * class, and the toppers and the year's summary must name the same students in the same order. The
 * store is shared, so it is the separate classes that keep the cases apart.
 */
import { afterEach, beforeAll, beforeEach, expect, test, vi } from 'vitest'
import type { RollLine } from '../../contract/classes/classyear.ts'
import { addDays, dateOf, momentOn, today } from '../../contract/days.ts'
import { MarkSheets } from '../../contract/results/kinds.ts'
import { Schools } from '../../contract/setup/kinds.ts'
import { sampleSchool } from '../testing.ts'
import { daily } from './summaries.ts'

const { store, as, classNamed } = sampleSchool()
let principal: Awaited<ReturnType<typeof as>>
/**
 * One class for each of the five cases: two single ones and the three rows of a table. A further
 * case needs a further number here.
 */
const unmarked = ['1', '3', '4', '6', '7']
let classId: string
let best: RollLine
let next: RollLine

beforeAll(async () => {
  principal = await as('principal')
})

// Each case has a class of its own, in which two have written a test and have their cards.
beforeEach(async () => {
  const { _id, studentList, termList, subList } = classNamed(unmarked.shift()!)
  ;[classId, best, next] = [_id, studentList![0]!, studentList![1]!]
  // By their place the best gets 9 - 0 = 9 and the next 9 - 1 = 8, both out of 10.
  const stdMarks = [best, next].map(({ studentID = '', studentName = '' }, place) => ({
    stdId: studentID,
    stdName: studentName,
    mark: 9 - place,
    mark100: 0,
  }))
  await principal.call('internalR2', {
    classId,
    termId: termList![0]!.termId,
    subId: subList![0]!.subId,
    description: 'a',
    descriptionLong: 'a',
    observationDate: addDays(today(), -2),
    status: 'Final',
    maxMarks: 10,
    stdMarks,
  })
  await principal.call('finalStdMarks', { classId, id: sheet('Draft')._id }, 'GRN')
  await giveCards('Report')
})
// Else the next case would start on the day that nextDay moved to.
afterEach(() => void vi.useRealTimers())

const sheet = (status: string, more = {}) => store.first(MarkSheets, { classId, status, ...more } as object)!

async function giveCards(description: string) {
  await principal.call('intResJob2', { ctype: 'PrepLoad', c1desc: description, cclass: classId })
  await principal.call('loadStdMarks', { classId, id: sheet('PrepLoad', { description })._id }, 'GRN')
}

async function nextDay() {
  // The clock goes first, so that the daily work finds the new day.
  vi.setSystemTime(momentOn(addDays(today(), 1)))
  await store.change(() => daily(store))
}

async function expectRanked(...students: RollLine[]) {
  const { table } = await principal.call('getRepAParmA', { class1: [classId] })
  // Cuts the figure off: "1. Name (90%)" becomes "1. Name", which can be compared with the
  // summary.
  const toppers = table[0]!.data[0]!.map(line => line.replace(/ \(.*/, ''))
  const summary = sheet('FinalSummary').othMarks!.m2.flatMap(each =>
    each.rank ? `${each.rank}. ${each.studentName}` : [],
  )
  const ranked = students.map((each, place) => `${place + 1}. ${each.studentName}`)
  expect({ toppers, summary }).toEqual({ toppers: ranked, summary: ranked })
}

async function onCard({ _id: stdId = '' }: RollLine, description: string) {
  const reference = sheet('PrepLoad', { description })._id
  const named = { stdId, schoolId: 'GRN', classId, reference, resCls: '', msgFrom: '' }
  const { table } = (await principal.call('stdAnalytics', named)).radar![0]!
  return Object.fromEntries(table.map(line => [line.label, line.data[0]]))
}

const removeBest = () => principal.call('removeStd', best._id!, best.studentID!, classId, 'remove', 'GRN')

test('who is removed has no rank from then on, and earlier cards stay as they were', async () => {
  await nextDay()
  await removeBest()
  await expectRanked(next)
  await giveCards('Later')
  expect([await onCard(best, 'Report'), await onCard(next, 'Report')]).toMatchObject([
    { Rank: '1 of 2' },
    { Rank: '2 of 2' },
  ])
  // The 90 stays on the card and still counts as the highest. It is the rank alone that goes.
  expect([await onCard(best, 'Later'), await onCard(next, 'Later')]).toMatchObject([
    { Student: 90, Max: 90, Rank: 'Not ranked' },
    { Rank: '1 of 1' },
  ])
})

test('a day of leaving that was set in advance ends the rank when it comes', async () => {
  // The last cell is the day of leaving, tomorrow. Once that day has come, the student is already
  // out.
  const row = ['U', best.studentID!, '', '', addDays(today(), -30), addDays(today(), 1)]
  await principal.call('load', { schl: 'GRN', dtype: '23', cls: classId, data: [row] })
  await expectRanked(best, next)
  await nextDay()
  await expectRanked(next)
})

test.each([
  ['is closed', () => principal.update('Classyear', classId, { set: { status: false } })],
  [
    'is past its last day',
    () => principal.update('Classyear', classId, { set: { validEnDt: dateOf(addDays(today(), -1)) } }),
  ],
  [
    'is of last year',
    () =>
      principal.update('School', 'GRN', { set: { currYear: `${Number(store.get(Schools, 'GRN')!.currYear) + 1}` } }),
  ],
])('a class that %s ranks all who were there for its tests, whenever they leave', async (_, finish) => {
  // In a finished class rollOf empties nobody's stays, so leaving costs a rank only if a test came
  // after it.
  await removeBest()
  await finish()
  await expectRanked(best, next)
  await principal.update('Student', next._id!, { set: { status: false } })
  await nextDay()
  await expectRanked(best, next)
})
