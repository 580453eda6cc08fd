/*
 * Follows one student of class 5 through changes between sections A and B and checks which marks
 * the summaries and report cards of both then hold. Exams, loads and moves go through the
 * principal's calls, while the outcome is read straight from the store. Days are counted from
 * today, with negative ones in the past. The steps of a test build on each other, and the helpers
 * read `mover` and `principal`, which are set anew before each test.
 */
import { afterAll, beforeEach, expect, test, vi } from 'vitest'
import type { RollLine } from '../../contract/classes/classyear.ts'
import { presentIn, wasThereOn } from '../../contract/classes/stays.ts'
import { addDays, dateOf, momentOn, today } from '../../contract/days.ts'
import { Notices } from '../../contract/messages/kinds.ts'
import { MarkSheets, ResultSheets } from '../../contract/results/kinds.ts'
import type { ClassResults } from '../../contract/results/records.ts'
import { sampleSchool } from '../testing.ts'
import { daily } from './summaries.ts'

const { store, as, classNamed } = sampleSchool()
const sections = ['A', 'B'] as const
type Section = (typeof sections)[number]
let principal: Awaited<ReturnType<typeof as>>
let mover: RollLine

const idOf = (section: Section) => classNamed('5', section)._id
const sheets = (section: Section, status: ClassResults['status']) =>
  store.find(MarkSheets, { classId: idOf(section), status })

async function examine(
  section: Section,
  termId: string,
  days: number,
  marks: (line: RollLine) => number,
  subId = 'MAT',
) {
  const { _id: classId, studentList = [] } = classNamed('5', section)
  // Marks go only to those who were in the section on the day of the exam, so an exam dated before
  // a move still has the mover in the old section.
  const here = studentList.filter(line => wasThereOn(addDays(today(), days), line))
  const stdMarks = here.map(line => ({
    stdId: line.studentID!,
    stdName: line.studentName!,
    mark: marks(line),
    mark100: 0,
  }))
  const asked = {
    classId,
    termId,
    subId,
    description: 'Final exam',
    descriptionLong: 'Examination',
    maxMarks: 100,
    stdMarks,
  }
  await principal.call('internalR2', { ...asked, observationDate: addDays(today(), days), status: 'Draft' })
  // The draft just stored is looked up as the last one found, so this has to follow the call
  // above.
  await principal.call('finalStdMarks', { classId, id: sheets(section, 'Draft').at(-1)!._id }, 'GRN')
}

const own = (line: RollLine) => (line.studentID === mover.studentID ? 95 : 60)
/**
 * Undefined when the class has no final summary or the mover has no row in it; the tests tell by
 * this where the year counts.
 */
const yearOf = (section: Section) =>
  sheets(section, 'FinalSummary')[0]?.othMarks?.m2.find(each => each.studentID === mover.studentID)
const move = (idSelected: string, toClass: string, day: number) => {
  const joinDate = dateOf(addDays(today(), day))
  return principal.call('stdMoveGroup', {
    schoolID: 'GRN',
    idSelected,
    toClass,
    studentName: [mover.studentID!],
    joinDate,
  })
}

beforeEach(async () => {
  principal = await as('principal')
  mover = presentIn(classNamed('5', 'A')).at(-1)!
  await store.change(() => {
    for (const section of sections)
      for (const sheet of store.find(MarkSheets, { classId: idOf(section) }))
        store.withoutRules.remove(MarkSheets, sheet._id)
  })
})

afterAll(() => void vi.useRealTimers())

test('the cards of both classes have the marks that hold, and both hear of a correction', async () => {
  const report = (section: Section) => sheets(section, 'PrepLoad')[0]!._id
  const load = (section: Section) =>
    principal.call('loadStdMarks', { classId: idOf(section), id: report(section) }, 'GRN')
  // Cards are found by the student's `_id`, mark sheets by `studentID`. Each row is the subject
  // followed by its marks by term.
  const cards = () =>
    sections.map(section =>
      store
        .first(ResultSheets, { studentID: mover._id!, reference: report(section) })!
        .loadMarks![0]!.data.map(row => row.mark),
    )
  const told = () => principal.holds(Notices).flatMap(({ data }) => data.post?.opens?.record ?? [])
  for (const section of sections) await examine(section, 'HALF', -30, own)
  await examine('A', 'UT1', -40, own)
  await examine('B', 'UT1', -40, own, 'ENG')
  for (const section of sections) {
    await principal.call('intResJob2', { ctype: 'PrepLoad', c1desc: 'Year', cclass: idOf(section) })
    // B's cards wait until after the move, since they are to show the mover, who is not yet in B.
    if (section === 'A') await load('A')
  }
  await move(idOf('A'), idOf('B'), -10)
  await load('B')
  // English was examined in B on day -40, when the mover was still in A, hence the dashes; both
  // marks in Mathematics come from A.
  expect(cards()[1]).toEqual([
    ['English', '-', '-'],
    ['Mathematics', 95, 95],
  ])

  await principal.remove(MarkSheets, sheets('A', 'Final').find(each => each.termId === 'HALF')!._id)
  await examine('A', 'HALF', -30, () => 75)
  expect(told()).toEqual(expect.arrayContaining(sections.map(report)))
  for (const section of sections) await load(section)
  expect(cards()).toEqual([
    [['Mathematics', 95, 75]],
    [
      ['English', '-', '-'],
      ['Mathematics', 95, 75],
    ],
  ])
})

// The half-yearly examination weighs 30, the annual one 50.
test('who changes the section in mid-year takes the marks along, and back', async () => {
  for (const section of sections) await examine(section, 'HALF', -30, own)
  expect([yearOf('A')!.final, yearOf('B')]).toEqual(['95% (A1)', undefined])
  await move(idOf('A'), idOf('B'), -10)
  // By day -2 the mover is in B and gets 55 there; the others have 60 in both exams, so a final 70
  // ranks first.
  for (const section of sections) await examine(section, 'ANNUAL', -2, line => (own(line) === 95 ? 55 : 60))
  // (95 × 30 + 55 × 50) / 80
  expect([yearOf('A'), yearOf('B')]).toMatchObject([undefined, { final: '70% (B2)', rank: 1 }])

  await principal.call('intResJob2', { ctype: 'PrepLoad', c1desc: 'Year', cclass: idOf('B') })
  const card = sheets('B', 'PrepLoad')[0]!.loadMarks!.find(each => each.studentID === mover.studentID)!
  expect(card.resultData[0]!.data[0]!.mark).toEqual(['Mathematics', 95, 55])
  const [summary] = sheets('B', 'Summary').filter(each => each.termId === 'HALF')
  // The test was written in A, yet it fills the column in B, because the tests of both sections
  // have the same description.
  expect(summary!.stdMarks.find(row => row.stdId === mover.studentID)).toMatchObject({ markA: [95], maxmarkA: [100] })

  await move(idOf('B'), idOf('A'), -1)
  expect([yearOf('A'), yearOf('B')]).toMatchObject([{ final: '70% (B2)', rank: 1 }, undefined])

  // What is noted for tomorrow comes in the night.
  await move(idOf('A'), idOf('B'), 1)
  // B lists the mover already, but without marks, as the new stay there has not begun.
  expect([yearOf('A')!.final, yearOf('B')!.final]).toEqual(['70% (B2)', 'No marks'])
  vi.setSystemTime(momentOn(addDays(today(), 1)))
  await store.change(() => daily(store))
  expect([yearOf('A'), yearOf('B')!.final]).toEqual([undefined, '70% (B2)'])
})
