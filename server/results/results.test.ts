/*
 * Follows marks through the server, from a draft that is entered and made final to the summaries,
 * ranks, prepared reports, students' sheets and analyses that come of it. One sample school serves
 * all the cases. Within several groups a case builds on the marks and reports that earlier ones
 * left, so their order matters and a single case may fail when it is run alone. The expected
 * figures are reckoned by hand from short lists of marks, which testOf turns into a test by the
 * students' places in the class.
 */
import { beforeAll, describe, expect, test } from 'vitest'
import { RoleRecords } from '../../contract/accounts/kinds.ts'
import type { Classyear, RollLine } from '../../contract/classes/classyear.ts'
import { Classes } from '../../contract/classes/kinds.ts'
import { addDays, dateOf, today } from '../../contract/days.ts'
import { Notices } from '../../contract/messages/kinds.ts'
import { Students } from '../../contract/people/kinds.ts'
import type { ReportSection } from '../../contract/results/job.ts'
import { MarkSheets, ResultSheets } from '../../contract/results/kinds.ts'
import type { ClassResults, PreparedResult, StudentMarks } from '../../contract/results/records.ts'
import { Schools } from '../../contract/setup/kinds.ts'
import { payUp } from '../fees/testing.ts'
import { sampleSchool } from '../testing.ts'
import { gradeOf } from './grades.ts'

const { store, as } = sampleSchool()
type Person = Awaited<ReturnType<typeof as>>
let principal: Person
/**
 * Asks the store at each call, so that a class that was changed in between comes back as it is
 * now.
 */
const classNamed = (class1: string) => store.first(Classes, { schoolID: 'GRN', class1, section: 'A' })!
const sheetsOf = (aClass: Classyear, status: ClassResults['status']) =>
  store.find(MarkSheets, { classId: aClass._id, status })
/**
 * Part of the message is enough, as toThrow looks for the text anywhere in it.
 */
const notYours = 'You are not authorised'

beforeAll(async () => {
  principal = await as('principal')
})

/**
 * A number is a mark and A is a grade. The other two are reasons for having no mark.
 */
type Given = number | 'Exclude' | 'NotConducted' | 'A'

function testOf(
  aClass: Classyear,
  termId: string,
  subId: string,
  description: string,
  maxMarks: number,
  marks: Given[],
) {
  // Marks go by place: the first is that of the first student on the list. Students beyond the end
  // of the marks get no row, while more marks than students would fail here.
  const stdMarks = marks.map((given, place): StudentMarks => {
    const { studentID: stdId = '', studentName: stdName = '' } = aClass.studentList![place]!
    // The mark stays 0 beside a grade or a reason, so only markGrade or stdInEx tells such a row
    // from a real nought.
    const row = { stdId, stdName, mark: 0, mark100: 0 }
    if (typeof given === 'number') return { ...row, mark: given }
    return given === 'A' ? { ...row, markGrade: given } : { ...row, stdInEx: given }
  })
  // The first entry decides for the whole test whether it has marks or grades, so a list should
  // not mix A with numbers. Although the status says Final, internalR2 leaves a draft, which the
  // cases then make final by finalStdMarks.
  return {
    classId: aClass._id,
    termId,
    subId,
    description,
    descriptionLong: description,
    maxMarks,
    stdMarks,
    ...({ observationDate: today(), status: 'Final', typeOfMark: marks[0] === 'A' ? 'Grade' : 'Mark' } as const),
  }
}

/**
 * Takes the reference from the student's card, so a report named Report must have been loaded to
 * the class before.
 */
function standingOf({ _id: stdId = '' }: RollLine, { _id: classId }: Classyear) {
  return principal.call('stdAnalytics', {
    stdId,
    schoolId: 'GRN',
    classId,
    reference: store.first(ResultSheets, { studentID: stdId, classId, resType: 'Report' })!.reference,
    resCls: '',
    msgFrom: '',
  })
}

// The first two rows but one fix the border between A1 and A2 to within a hundredth: 90.5 lies
// above it and 90.49 below.
test.each([
  [100, 'A1'],
  [90.5, 'A1'],
  [90.49, 'A2'],
  [33, 'D'],
  [32.4, 'E'],
])('%d per cent are %s', (percent, grade) => expect(gradeOf(percent).grade).toBe(grade))

// The unit test weighs 10 and the half-yearly examination 30.
describe('a class of four, reckoned by hand', () => {
  // Set once for the group. The cases below change weights, reports and tests of this one class,
  // in the order in which they stand.
  let aClass: Classyear
  let four: RollLine[]
  const ranking = () =>
    sheetsOf(aClass, 'FinalSummary')[0]!.othMarks!.m2.map(each => [each.studentID, each.final, each.rank])
  // Clears the cards and reports of earlier cases first. So the name Report is free again, and the
  // first prepared sheet found is the new one.
  const prepare = async (...c1section: ReportSection[]) => {
    await store.change(() => {
      for (const { _id } of store.find(ResultSheets, { classId: aClass._id })) store.remove(ResultSheets, _id)
      for (const { _id } of sheetsOf(aClass, 'PrepLoad')) store.remove(MarkSheets, _id)
    })
    await principal.call('intResJob2', { ctype: 'PrepLoad', c1desc: 'Report', c1section, cclass: aClass._id })
    return sheetsOf(aClass, 'PrepLoad')[0]!
  }

  beforeAll(async () => {
    // With four students the whole class can be reckoned by hand, including its ranks and means.
    four = classNamed('3').studentList!.slice(0, 4)
    aClass = await store.change(() => store.update(Classes, classNamed('3')._id, { set: { studentList: four } }))
    // In per cent, the unit test in mathematics gives 90, 80, 80 and 20: 18 + 27 of 50 for the
    // first, and 4 of 20 for the last, whose second test is excluded. The half-yearly one gives
    // 70, 80, 80 and 40, and English 95, 75, 75 and nothing.
    const tests = [
      testOf(aClass, 'UT1', 'MAT', 'a', 20, [18, 10, 10, 4]),
      testOf(aClass, 'UT1', 'MAT', 'b', 30, [27, 30, 30, 'Exclude']),
      testOf(aClass, 'HALF', 'MAT', 'c', 80, [56, 64, 64, 32]),
      testOf(aClass, 'HALF', 'ENG', 'd', 60, [57, 45, 45, 'NotConducted']),
      testOf(aClass, 'HALF', 'ART', 'e', 10, ['A', 'A', 'A', 'A']),
    ]
    // Dated yesterday, which the last case of the group relies on: a student who leaves yesterday
    // was still there for these tests.
    for (const each of tests) await principal.call('internalR2', { ...each, observationDate: addDays(today(), -1) })
    // Drafts alone make no summary. It comes with the first test that is made final.
    expect(sheetsOf(aClass, 'Summary')).toEqual([])
    for (const { _id } of sheetsOf(aClass, 'Draft'))
      await principal.call('finalStdMarks', { classId: aClass._id, id: _id }, 'GRN')
  })

  test('a term adds up the tests that count', () => {
    const { stdMarks, maxMarksA } = sheetsOf(aClass, 'Summary').find(each => each.termId === 'UT1')!
    expect(maxMarksA).toEqual([20, 30])
    // The first figure is the number of tests that count. The last is the term's share in the
    // year: 90 per cent of a weight of 10 is 9. For the last student one test remains, and 20 per
    // cent give 2.
    expect(stdMarks.map(({ avg, final, grade, contribution }) => [avg, final, grade, contribution])).toEqual([
      [2, 90, 'A2', 9],
      [2, 80, 'B1', 8],
      [2, 80, 'B1', 8],
      [1, 20, 'E', 2],
    ])
  })

  test('the year weighs the terms, equal results share a rank, and most of the marks are enough for one', () => {
    // The first: (90 × 10 + 70 × 30) / 40 = 75 in mathematics, 95 in English. The last: (20 × 10 + 40 × 30) / 40 alone.
    const [a, b, c, d] = four.map(each => each.studentID)
    // The second and third have 80 in mathematics and 75 in English, so 77.5 each. They share rank
    // 2, and rank 3 stays empty. The last keeps a rank because the weight of their marks, 10 + 30,
    // exceeds the 30 that they missed in English.
    expect(ranking()).toEqual([
      [a, '85% (A2)', 1],
      [b, '77.5% (B1)', 2],
      [c, '77.5% (B1)', 2],
      [d, '35% (D)', 4],
    ])
  })

  test('a weight that comes by sheet counts at once', async () => {
    const weigh = (share: number) =>
      principal.call('load', { schl: 'GRN', dtype: '24', cls: aClass._id, data: [['U', 'UT1', '', share]] })
    expect(await weigh(30)).toMatchObject({ loaded: 1 })
    // (90 + 70) / 2 in mathematics, 95 in English.
    expect(ranking()[0]![1]).toBe('87.5% (A2)')
    // Puts the weight back, since the figures of the cases below are reckoned with 10.
    await weigh(10)
  })

  test('a report keeps the order and the kinds of marks that the job names', async () => {
    // The terms are found whatever their case, and spaces after a comma do no harm. The one
    // description goes to the first term named, and the second keeps its own name. In the other
    // section each kind of mark belongs to the term in the same place.
    const { loadMarks } = await prepare(
      { termOrder: 'half, UT1', termDesc: 'Half<br>Year', subjectOrder: 'MAT,ENG,ART' },
      { termOrder: 'HALF,HALF,HALF', typeOfMarks: 'P,G,C', subjectOrder: 'MAT' },
    )
    // The last student is the telling one, with a test excluded and another not conducted.
    const [actual, kinds] = loadMarks![3]!.resultData
    // Out of 20 and not of 50, because the second unit test does not count for this student.
    expect(actual!.termdesc).toEqual(['Half<br>Year', 'Unit Test 1<br><small>out of 20</small>'])
    // A test that was not conducted prints Ex, while a dash stands where the subject had no test
    // in that term.
    expect(actual!.data.map(row => row.mark)).toEqual([
      ['Mathematics', 32, 4],
      ['English', 'Ex', '-'],
      ['Art and Craft', 'A', '-'],
    ])
    expect(actual!.data[0]!.max.slice(1)).toEqual([80, 20])
    // The same 32 of 80 in three forms: 40 per cent, the grade D and 4 points. The points are not
    // the share in the year, which would be 12.
    expect(kinds!.data[0]!.mark).toEqual(['Mathematics', 40, 'D', 4])
  })

  // The annual term belongs to the class but has no final marks, so it is refused with another
  // text than the unknown T9.
  test.each([
    [{ termOrder: 'T9' }, 'no term T9'],
    [{ subjectOrder: 'MAT,XYZ' }, 'no subject XYZ'],
    [{ termOrder: 'ANNUAL' }, 'No marks of ANNUAL are final'],
    [{ typeOfMarks: 'X' }, 'X is no kind of marks'],
  ])('a job with %j is refused', (section, text) => expect(prepare(section)).rejects.toThrow(text))

  test('the standing and the toppers agree with the marks', async () => {
    const report = await prepare({ termOrder: 'HALF,HALF', typeOfMarks: 'A,C' })
    await principal.call('loadStdMarks', { classId: aClass._id, id: report._id }, 'GRN')
    const [half] = (await standingOf(four[0]!, aClass)).radar!
    // After the subject come the student's own per cent, the highest and the lowest in the class.
    // The lowest in English is 75, as the last has no mark there.
    expect(half!.table1).toEqual([
      ['English', 95, 95, 75],
      ['Mathematics', 70, 80, 40],
    ])
    // One rank for each subject. English compares three students. In mathematics two have 80, so
    // 70 comes third of four.
    expect(half!.table.at(-1)).toEqual({ label: 'Rank', data: ['1 of 3', '3 of 4'] })

    // Narrowed to mathematics but not to a term, so the year's weights apply: (90 × 10 + 70 × 30)
    // / 40 = 75 for the first.
    const { table, charts } = await principal.call('getRepAParmA', { class1: [aClass._id], subject: ['Mathematics'] })
    const [a, b, c] = four.map(each => each.studentName)
    // As in the year's summary, where the last has 35.
    expect(table[0]!.data[0]).toEqual([`1. ${b} (80%)`, `1. ${c} (80%)`, `3. ${a} (75%)`])
    // The mean takes in the last student too, who is not among the toppers: (75 + 80 + 80 + 35) /
    // 4 = 67.5.
    expect(charts[0]!.data.data.datasets[0]!.data).toEqual([67.5])
  })

  test('points are no per cent', async () => {
    const report = await prepare({ termOrder: 'HALF', typeOfMarks: 'C', subjectOrder: 'MAT' })
    await principal.call('loadStdMarks', { classId: aClass._id, id: report._id }, 'GRN')
    const [points] = (await standingOf(four[0]!, aClass)).radar!
    // Marks of 70, 80 and 40 per cent appear as 7, 8 and 4 points, and must not be converted once
    // more.
    expect([points!.label, points!.table1]).toEqual(['Half-Yearly Examination', [['Mathematics', 7, 8, 4]]])
  })

  test('a report without sections has the graded subjects apart from those that add up', async () => {
    const [{ resultData }] = (await prepare()).loadMarks as [PreparedResult]
    // Where no order of subjects is given, English comes before Mathematics.
    expect(resultData.map(grid => grid.data.map(row => row.mark[0]))).toEqual([
      ['English', 'Mathematics'],
      ['Art and Craft'],
    ])
  })

  test('deleted summaries are made again by a job', async () => {
    const summaries = () => [...sheetsOf(aClass, 'Summary'), ...sheetsOf(aClass, 'FinalSummary')]
    // Compares the number of sheets and the ranks but no ids, since the job makes new sheets in
    // place of the deleted ones.
    const before = [summaries().length, ranking()]
    for (const { _id } of summaries()) await principal.call('delResult', { _id }, 'GRN')
    await prepare()
    expect([summaries().length, ranking()]).toEqual(before)
  })

  test('a deleted test leaves the summaries, and the teachers hear of it', async () => {
    const english = sheetsOf(aClass, 'Final').find(each => each.subId === 'ENG')!
    // Looked up by the class in the role's list, to read that teacher's notices once the test is
    // gone.
    const teacher = store.first(RoleRecords, { 'alist.addInfo.classtlistKey': aClass._id })!
    await principal.remove(MarkSheets, english._id)
    expect(sheetsOf(aClass, 'Summary').map(each => each.subId)).not.toContain('ENG')
    // Mathematics alone is left, with 80, 80, 75 and 35. The slice takes the second and third
    // rows: one of the two who share rank 1, and then rank 3, as rank 2 stays empty.
    expect(
      ranking()
        .map(([, final, rank]) => [final, rank])
        .slice(1, 3),
    ).toEqual([
      ['80% (B1)', 1],
      ['75% (B1)', 3],
    ])
    const notices = store.find(Notices, { userId: teacher.userId })
    expect(JSON.stringify(notices)).toContain('final marks of 3-A in English')
  })

  test('in a finished year, who left has a rank unless the class wrote a test without them, and the marks for good', async () => {
    const [first, leaver] = four.slice(0, 2).map(each => each.studentID)
    const placeOf = (student: string | undefined) => ranking().find(([id]) => id === student)
    const finalised = async (description: string, days: number) => {
      // Only the first student gets a row. Their 7 of 10 fits the 70 per cent that they have in
      // this term, 63 of 90 and then 70 of 100, so their year stays at 75 and nothing but the
      // leaver's rank can move.
      const entered = testOf(aClass, 'HALF', 'MAT', description, 10, [7])
      await principal.call('internalR2', { ...entered, observationDate: addDays(today(), days) })
      await principal.call('finalStdMarks', { classId: aClass._id, id: sheetsOf(aClass, 'Draft')[0]!._id }, 'GRN')
    }
    // The class and the second student's stay both end yesterday, so the year counts as finished
    // and having left costs no rank by itself.
    const set = { 'studentList.1.dol': dateOf(addDays(today(), -1)), validEnDt: dateOf(addDays(today(), -1)) }
    await store.change(() => store.update(Classes, aClass._id, { set }))
    await finalised('f', -1)
    // The new test was yesterday, on the leaver's last day, and whoever leaves on the day of a
    // test could still write it. The leaver has no mark in it but has others in the same subject
    // and term, so nothing counts as missed.
    expect(placeOf(leaver)).toEqual([leaver, '80% (B1)', 1])
    await finalised('g', 0)
    // This test is of today, a day after the leaver's last. The 80 per cent stay, but the rank
    // goes and the row moves to the end.
    expect(ranking().at(-1)).toEqual([leaver, '80% (B1)', undefined])
    // Now second, behind the one other student with 80 per cent.
    expect(placeOf(first)).toEqual([first, '75% (B1)', 2])
  })
})

// The unit test weighs 10, the half-yearly examination 30 and the annual one 50.
test.each<[string, [termId: string, subId: string, ...marks: Given[]][], ranks: (number | undefined)[]]>([
  [
    'most papers of the only examination',
    [
      ['HALF', 'ENG', 88, 87],
      ['HALF', 'MAT', 'Exclude', 87],
      ['HALF', 'HIN', 'Exclude', 87],
    ],
    [undefined, 1],
  ],
  [
    'the annual examination',
    [
      ['UT1', 'MAT', 95, 60],
      ['ANNUAL', 'MAT', 'Exclude', 70],
    ],
    [undefined, 1],
  ],
  [
    'a unit test',
    [
      ['UT1', 'MAT', 'Exclude', 60],
      ['ANNUAL', 'MAT', 80, 70],
    ],
    [1, 2],
  ],
  [
    'one test of several in a term',
    [
      ['UT1', 'MAT', 'Exclude', 60],
      ['UT1', 'MAT', 80, 70],
    ],
    [1, 2],
  ],
  [
    'the examination of one subject of several',
    [
      ['UT1', 'MAT', 60, 70],
      ['HALF', 'MAT', 'Exclude', 70],
      ['HALF', 'ENG', 90, 70],
    ],
    [1, 2],
  ],
  [
    'what the whole class missed',
    [
      ['HALF', 'ENG', 'NotConducted', 'NotConducted'],
      ['HALF', 'MAT', 80, 70],
    ],
    [1, 2],
  ],
  [
    'an elective of others',
    [
      ['HALF', 'SAN', 'Exclude', 60],
      ['HALF', 'FRE', 70, 'Exclude'],
    ],
    [1, 2],
  ],
])('who missed %s is ranked only by what can be compared', async (_, tests, ranks) => {
  // A row of the table lists tests by term, subject and the marks of the first two students. The
  // expected ranks are those of the same two, in that order.
  const aClass = classNamed('7')
  // All rows use this one class, so sheets left by the row before would count in the next summary.
  await store.change(() => {
    for (const sheet of store.find(MarkSheets, { classId: aClass._id }))
      store.withoutRules.remove(MarkSheets, sheet._id)
  })
  // The place serves as the test's name, which keeps two tests of one subject and term apart. Out
  // of 100, a mark is its own per cent.
  for (const [place, [termId, subId, ...marks]] of tests.entries()) {
    await principal.call('internalR2', testOf(aClass, termId, subId, String(place), 100, marks))
    // Made final before the next test is entered, so there is one draft at a time and the first is
    // the right one.
    await principal.call('finalStdMarks', { classId: aClass._id, id: sheetsOf(aClass, 'Draft')[0]!._id }, 'GRN')
  }
  const summary = sheetsOf(aClass, 'FinalSummary')[0]!.othMarks!.m2
  const rankOf = (line: RollLine) => summary.find(each => each.studentID === line.studentID)!.rank
  // Who missed the annual examination has marks worth 10 against 50 missed, and no rank. Who
  // missed the unit test has 50 against 10 and comes first with 80, before (60 × 10 + 70 × 50) /
  // 60 = 68.3. Just half is not enough either, since hasMost asks for more than was missed.
  expect(aClass.studentList!.slice(0, 2).map(rankOf)).toEqual(ranks)
  const { table } = await principal.call('getRepAParmA', { class1: [aClass._id] })
  // The toppers leave out the same students as the summary. No rank is 0, so the filter drops none
  // but the undefined ones.
  expect(table[0]!.data[0]).toHaveLength(ranks.filter(Boolean).length)
})

// The cases share class 4 and run on from each other: the tests, the renamed subject and the
// prepared report of one are there for the next.
describe('a class whose students come and go', () => {
  const aClass = () => classNamed('4')
  const daysAgo = (days: number) => addDays(today(), -days)
  async function finalised(description: string, day: string, marks: Given[], markGrade?: string) {
    // The first three letters of the description are the subject's code: "MAT hard" is a test in
    // MAT.
    const entered = testOf(aClass(), 'UT1', description.slice(0, 3), description, 10, marks)
    // Sets the typed grade on every row, and without one clears it, so a mark given as A would
    // lose its grade here.
    const stdMarks = entered.stdMarks.map(row => ({ ...row, markGrade }))
    await principal.call('internalR2', { ...entered, stdMarks, observationDate: day })
    await principal.call('finalStdMarks', { classId: aClass()._id, id: sheetsOf(aClass(), 'Draft')[0]!._id }, 'GRN')
  }
  const ranked = () =>
    sheetsOf(aClass(), 'FinalSummary')[0]!.othMarks!.m2.flatMap(each =>
      each.rank ? `${each.rank}. ${each.studentName} (${Number.parseFloat(each.final)}%)` : [],
    )
  const toppers = async () => (await principal.call('getRepAParmA', { class1: [aClass()._id] })).table[0]!.data[0]

  test('ranks who was there for all its tests, alike in summary, toppers and standing', async () => {
    const [first, second, late] = aClass().studentList as [RollLine, RollLine, RollLine]
    const since = (line: RollLine, days: number) => ({ ...line, doj: dateOf(daysAgo(days)) })
    // The third student joined five days ago, between the two tests that follow.
    const studentList = [since(first, 30), since(second, 30), since(late, 5)]
    await store.change(() => store.update(Classes, aClass()._id, { set: { studentList } }))
    // The grid lists whoever is in the class on the day of entering, with 0 to begin with.
    await finalised('MAT hard', daysAgo(10), [4, 2, 0])
    await finalised('MAT easy', daysAgo(2), [10, 10, 9])
    // The first has 4 + 10 of 20, the second 2 + 10 of 20. The latecomer is in neither list
    // despite 9 of 10 in the second test, since they were not yet there for the first.
    const both = [`1. ${first.studentName} (70%)`, `2. ${second.studentName} (60%)`]
    expect([ranked(), await toppers()]).toEqual([both, both])

    await principal.call('intResJob2', { ctype: 'PrepLoad', c1desc: 'Report', cclass: aClass()._id })
    await principal.call('loadStdMarks', { classId: aClass()._id, id: sheetsOf(aClass(), 'PrepLoad')[0]!._id }, 'GRN')
    // The rank is the last line of the student's table.
    const rankOf = async (line: RollLine) => (await standingOf(line, aClass())).radar![0]!.table.at(-1)!.data
    expect([await rankOf(first), await rankOf(late)]).toEqual([['1 of 2'], ['Not ranked']])

    // The office learns only now that the first left before the second test.
    const row = ['U', first.studentID!, '', '', daysAgo(30), daysAgo(4)]
    expect(await principal.call('load', { schl: 'GRN', dtype: '23', cls: aClass()._id, data: [row] })).toMatchObject({
      loaded: 1,
    })
    // The first has a mark in the test of two days ago, yet their last day now lies four days
    // back. A mark makes up for a day of joining that was entered late, but not for a day of
    // leaving.
    const alone = [`1. ${second.studentName} (60%)`]
    expect([ranked(), await toppers()]).toEqual([alone, alone])
  })

  test('ranks a student under a corrected name', async () => {
    await principal.update(Students, aClass().studentList![1]!._id!, { set: { studentName: 'Asha Corrected' } })
    // The name is changed in the student's own record, and the summary that was made before has to
    // follow.
    expect(ranked()).toEqual(['1. Asha Corrected (60%)'])
  })

  test('analyses a subject that was renamed as one, and still knows who came late', async () => {
    // The code MAT stays and only the name changes, so tests from before and after belong to one
    // subject.
    const subList = aClass().subList!.map(each => (each.subId === 'MAT' ? { ...each, subject: 'Maths' } : each))
    await store.change(() => store.update(Classes, aClass()._id, { set: { subList } }))
    await principal.call('loadStdMarks', { classId: aClass()._id, id: sheetsOf(aClass(), 'PrepLoad')[0]!._id }, 'GRN')
    // All three get the same mark. The latecomer now has two tests that fall into their stay, but
    // the first still lies before it.
    await finalised('MAT third', daysAgo(1), [5, 5, 5])
    const { label } = await principal.call('getRepAParmA', { class1: [aClass()._id] })
    const { table } = (await standingOf(aClass().studentList![2]!, aClass())).radar![0]!
    // A single subject beside Overall shows that the marks under the old and the new name were not
    // split in two.
    expect([label, table.at(-1)!.data]).toEqual([['Overall', 'Maths'], ['Not ranked']])
  })

  test('names its toppers as the office has corrected them since', async () => {
    await principal.update('Student', aClass().studentList![1]!._id!, { set: { studentName: 'Nila Iyer' } })
    // The figure has changed with the third test, so only the start of the line is compared.
    expect(await toppers()).toEqual([expect.stringContaining('1. Nila Iyer')])
  })

  test('keeps a typed grade for as long as it is that of all the tests', async () => {
    const grade = () => sheetsOf(aClass(), 'Summary').find(each => each.subId === 'ENG')!.stdMarks[0]!.grade
    // The grade is typed beside a mark of 8 out of 10, and goes before the one that the mark would
    // give.
    await finalised('ENG essay', daysAgo(10), [8], 'A+')
    const { _id: id } = sheetsOf(aClass(), 'PrepLoad')[0]!
    // With the id the job works on the report that is there. Without it, the name Report would be
    // refused as taken.
    const job = { id, ctype: 'PrepLoad', c1desc: 'Report', cclass: aClass()._id } as const
    await principal.call('intResJob2', { ...job, c1section: [{ typeOfMarks: 'G' }] })
    const printed = sheetsOf(aClass(), 'PrepLoad')[0]!.loadMarks![0]!.resultData[0]!.data[0]!.mark
    expect([grade(), printed]).toEqual(['A+', ['English', 'A+']])
    await finalised('ENG letter', daysAgo(9), [2])
    // With a second test the typed grade covers only a part. The sum decides: 8 + 2 of 20 is 50
    // per cent, a C2.
    expect(grade()).toBe('C2')
  })

  test('gets no empty report when its terms have been exchanged for others', async () => {
    const termList = aClass().termList!.filter(term => term.termId !== 'UT1')
    // An ordinary change is refused as long as final marks hang on the term, so the state that is
    // tested has to be set without the rules.
    const exchange = principal.update(Classes, aClass()._id, { set: { termList } })
    await expect(exchange).rejects.toThrow('final marks in Unit Test 1')
    await store.change(() => store.withoutRules.update(Classes, aClass()._id, { set: { termList } }))
    const job = principal.call('intResJob2', { ctype: 'PrepLoad', c1desc: 'Empty', cclass: aClass()._id })
    // The marks are still stored, but none belongs to a term that the class has now.
    await expect(job).rejects.toThrow('No marks of this class are final yet')
  })
})

describe('a draft', () => {
  // A draft that the sample school brings along. Read anew at each use, as the cases below try to
  // change it.
  const spelling = () => sheetsOf(classNamed('5'), 'Draft').find(each => each.description === 'Spelling')!

  test.each([
    [[21], 'greater than Max Marks'],
    [[-1], 'below 0'],
    [[], 'no students'],
  ])('takes no marks %j, neither when new nor later', async (marks, text) => {
    const teacher = await as('teacher')
    // Out of 20, so that 21 is just above the limit.
    const entered = testOf(classNamed('5'), 'UT2', 'ENG', 'New', 20, marks)
    await expect(teacher.call('internalR2', entered)).rejects.toThrow(text)
    // The same limits hold when the draft is changed directly and not by the call that enters
    // tests.
    await expect(teacher.update(MarkSheets, spelling()._id, { set: { stdMarks: entered.stdMarks } })).rejects.toThrow(
      text,
    )
  })

  test('is entered once, and only for the students of a class that one teaches', async () => {
    const teacher = await as('teacher')
    // Differs from the sample's draft in capitals only, and is still taken for the same test.
    const entered = testOf(classNamed('5'), 'UT2', 'ENG', 'SPELLING', 20, [1])
    await expect(teacher.call('internalR2', entered)).rejects.toThrow('already')
    const slip = { ...entered, description: 'New', observationDate: addDays(today(), 28) }
    await expect(teacher.call('internalR2', slip)).rejects.toThrow('can’t lie in the future')
    const foreign = testOf(classNamed('8'), 'UT2', 'ENG', 'New', 20, [1])
    await expect(teacher.call('internalR2', foreign)).rejects.toThrow(notYours)
    // The class is now one that the teacher has, but the rows are still those of students from
    // class 8.
    await expect(teacher.call('internalR2', { ...foreign, classId: entered.classId })).rejects.toThrow('Unnecessary')
  })

  test('is changed by its creator alone, until it is final', async () => {
    const [teacher, { _id, classId }] = [await as('teacher'), spelling()]
    // Even the principal can't finish a draft while its writer still teaches the class.
    await expect(principal.call('finalStdMarks', { classId, id: _id }, 'GRN')).rejects.toThrow(notYours)
    await expect(teacher.update(MarkSheets, _id, { set: { status: 'PrepLoad' } })).rejects.toThrow('only be made final')
    // The maximum and the status change in one step, so the marks have to be converted by the new
    // maximum.
    await teacher.update(MarkSheets, _id, { set: { maxMarks: 40, status: 'Final' } })
    const [row] = store.need(MarkSheets, _id).stdMarks
    // Out of 40, each mark is worth 100 / 40 = 2.5 per cent.
    expect(row!.mark100).toBe(row!.mark * 2.5)
    expect(sheetsOf(classNamed('5'), 'Summary').map(each => each.termId)).toContain('UT2')
    // Once the test is final, its creator has no way back to a draft either.
    await expect(teacher.update(MarkSheets, _id, { set: { status: 'Draft' } })).rejects.toThrow(notYours)
  })
})

describe('a result sheet', () => {
  // Takes the full id with the school in front, such as GRN-S1001, and reads the sheet as it
  // stands at that moment.
  const sheet = (studentID: string, resType: string) => store.first(ResultSheets, { studentID, resType })!

  test('reaches a family only when it is their child’s and shown', async () => {
    const parent = await as('parent')
    // Two different reasons for refusal: the first sheet is the child's own but hidden, the second
    // belongs to another student.
    const [hidden, others] = [sheet('GRN-S1001', 'Grades so far'), sheet('GRN-S1005', 'Half-Yearly Report')]
    for (const each of [hidden, others]) {
      parent.subscribe('studentotherS', each._id)
      const { studentID: stdId, schoolId, classId, reference, resCls, msgFrom } = each
      // Asks with exactly what the sheet bears, so that the refusal is due to missing rights and
      // not to a wrong reference.
      const asked = parent.call('stdAnalytics', { stdId, schoolId, classId, reference, resCls, msgFrom })
      await expect(asked).rejects.toThrow(notYours)
    }
    expect(parent.subscribe('intResList', 'GRN', hidden.classId)).toBe(false)
    // The subscriptions in the loop were taken without an error but must have brought nothing.
    expect(parent.holds(ResultSheets)).toEqual([])
    // The last argument says that the asker saw the sheet hidden, so it becomes shown. The word
    // before it matters only when it is "del".
    await principal.call('chgStatus', hidden._id, 'GRN', 'hide', false)
    // The subscription from before now brings the sheet, and that sheet alone, without being asked
    // for again.
    expect(parent.holds(ResultSheets).map(each => each._id)).toEqual([hidden._id])
  })

  test('has the remarks that were saved last, also once it is loaded again, and none that were emptied', async () => {
    const { _id, teacherComment, classId } = sheet('GRN-S1001', 'Half-Yearly Report')
    // The teacher's comment is left out, which counts as emptied, since the form sends both
    // remarks as they stand.
    await principal.call('updateComment', { id: _id, pComment: 'Class 6' })
    expect(store.get(ResultSheets, _id)).not.toHaveProperty('teacherComment')
    await principal.call('updateComment', { id: _id, teacherComment, pComment: 'Class 6' })
    const named = { classId, id: store.first(MarkSheets, { classId, description: 'Half-Yearly Report' })!._id }
    // Loads the same report a second time, over sheets that bear remarks.
    await principal.call('loadStdMarks', named, 'GRN')
    expect(store.get(ResultSheets, _id)).toMatchObject({ teacherComment, pComment: 'Class 6', status: false })
    await principal.call('delStdMarks', named, 'GRN')
    expect(store.count(ResultSheets, { classId, resType: 'Half-Yearly Report' })).toBe(0)
    // Deleting takes the sheets of this one report. Those that the student has from another stay.
    expect(sheet('GRN-S1001', 'Unit Test 1 Result')).toBeDefined()
    await expect(principal.call('statusStdMarks', named, 'GRN')).rejects.toThrow('not loaded')
  })

  test('has the marks as they are when it is loaded, and its report stays for as long as a student has it', async () => {
    const { _id: classId, studentList = [] } = classNamed('6')
    const finalised = async (subId: string, mark: number) => {
      // Out of 80 for the first student alone, so one row in the report tells the whole story.
      await principal.call('internalR2', testOf(classNamed('6'), 'HALF', subId, 'Final exam', 80, [mark]))
      const [{ _id }] = sheetsOf(classNamed('6'), 'Draft') as [ClassResults]
      await principal.call('finalStdMarks', { classId, id: _id }, 'GRN')
      return _id
    }
    const slip = await finalised('MAT', 30)
    await principal.call('intResJob2', { ctype: 'PrepLoad', c1desc: 'Half-yearly', cclass: classId })
    // Between preparing and loading, the wrong mark of 30 gives way to 78 and a second subject is
    // added. The sheet must have both, although the report was prepared without them.
    await principal.remove(MarkSheets, slip)
    const corrected = await finalised('MAT', 78)
    await finalised('ENG', 60)
    const named = { classId, id: sheetsOf(classNamed('6'), 'PrepLoad')[0]!._id }
    await principal.call('loadStdMarks', named, 'GRN')
    const marks = sheet(studentList[0]!._id!, 'Half-yearly').loadMarks![0]!.data.map(row => row.mark)
    expect(marks).toEqual([
      ['English', 60],
      ['Mathematics', 78],
    ])
    // Families keep what they have, so whoever corrects a mark then is told.
    const older = () => principal.holds(Notices).filter(each => each.data.post?.opens?.record === named.id)
    // The changes so far came before the loading, so nobody has an outdated sheet and there is
    // nothing to tell.
    expect(older()).toEqual([])
    await principal.remove(MarkSheets, corrected)
    await finalised('MAT', 79)
    // Removing the mark and entering 79 are two changes, but they leave one notice for this
    // report.
    expect(older()).toMatchObject([{ data: { post: { msg: expect.stringMatching(/Mathematics .* “Half-yearly”/) } } }])
    await principal.call('loadStdMarks', named, 'GRN')
    expect(older()).toEqual([])
    // The report can go only after the students' sheets, so the order of the next two calls
    // matters.
    await expect(principal.call('delResult', { _id: named.id }, 'GRN')).rejects.toThrow('students would keep')
    await principal.call('delStdMarks', named, 'GRN')
    await principal.call('delResult', { _id: named.id }, 'GRN')
    expect(sheetsOf(classNamed('6'), 'PrepLoad')).toEqual([])
  })

  test('keeps its remarks when its report is corrected, and no other report of the class has that name', async () => {
    const { _id: classId } = classNamed('5')
    // Without an id the job makes a new report. With one it corrects that report, and may give it
    // another name.
    const prepare = (c1desc: string, termOrder: string, id?: string) =>
      principal.call('intResJob2', { id, ctype: 'PrepLoad', c1desc, cclass: classId, c1section: [{ termOrder }] })
    await prepare('Report Crad', 'UT1')
    const { _id: id } = store.first(MarkSheets, { classId, description: 'Report Crad' })!
    const load = () => principal.call('loadStdMarks', { classId, id }, 'GRN')
    await load()
    const card = sheet('GRN-S1001', 'Report Crad')
    await principal.call('updateComment', { id: card._id, teacherComment: 'A good start' })
    await prepare('Report Card', 'UT1,HALF', id)
    await load()
    // The same sheet as before, found by its id: it has the new name and both terms, and the
    // remark is still there.
    const corrected = {
      resType: 'Report Card',
      teacherComment: 'A good start',
      loadMarks: [{ term: ['UT1', 'HALF'] }, {}],
    }
    expect(store.get(ResultSheets, card._id)).toMatchObject(corrected)
    // Were the earlier sheet looked for by the report's name, the student would have two now.
    expect(store.count(ResultSheets, { studentID: 'GRN-S1001', reference: id })).toBe(1)
    // A new report without an id, whose name differs in one capital only from that of the
    // corrected one.
    await expect(prepare('Report card', 'HALF')).rejects.toThrow('has a report “Report card”')
    const { _id: foreign } = store.first(MarkSheets, { status: 'PrepLoad', classId: classNamed('8')._id })!
    // The principal has rights in both classes, yet the report of one can't be rewritten as that
    // of another.
    await expect(prepare('Another', 'HALF', foreign)).rejects.toThrow(notYours)
  })

  test('that came ready-made with an absence among its marks has no rank', async () => {
    const year = classNamed('7').year!
    // The cells count by their place. The mark is the third from the end, followed by whether it
    // is shown.
    const row = (student: RollLine, subject: string, mark: number | string) => [
      'Insert',
      student.studentID!,
      7,
      'A',
      'OLY',
      year,
      'Finals',
      'Papers',
      '',
      subject,
      '',
      mark,
      'Hide',
      '',
    ]
    const [ill, well] = classNamed('7').studentList as [RollLine, RollLine]
    const data = [row(ill, 'English', 90), row(ill, 'Hindi', 'AB'), row(well, 'English', 80), row(well, 'Hindi', 85)]
    expect(await principal.call('loadmarks', { schl: 'GRN', dtype: 'Results', data })).toMatchObject({ refused: [] })
    const chosen = { class1: [classNamed('7')._id], reference: ['OLY'] }
    const toppers = (await principal.call('getRepAParmA', chosen)).table[0]!.data[0]
    // The ill student has one mark and missed one, which is not most of them, so 90 does not lead.
    // The other has the mean of 80 and 85. There is no per cent sign, as no maximum is known.
    expect(toppers).toEqual([`1. ${well.studentName} (82.5)`])
    const asked = { schoolId: 'GRN', classId: classNamed('7')._id, reference: 'OLY', resCls: '', msgFrom: '' }
    const { radar } = await principal.call('stdAnalytics', { ...asked, stdId: ill._id! })
    // The absence is no mark of 0: Hindi is left out, and English still compares 90 with the
    // lowest, 80.
    expect(radar![0]!.table1).toEqual([['English', 90, 90, 80]])
  })

  test('is made of pasted rows, which can be corrected, shown and deleted together', async () => {
    const year = classNamed('5').year!
    const row = (student: string, subject: string, mark: number, code = '') => [
      'Insert',
      student,
      5,
      'A',
      77,
      year,
      'FA1',
      'Practicals',
      code,
      subject,
      '20-0',
      mark,
      'Hide',
      '',
    ]
    // Two marks under one name, told apart by their codes alone.
    const languages = [row('S1001', 'Language', 30, 'HIN'), row('S1001', 'Language', 20, 'FRE')]
    const data = [row('S1001', 'Science', 12), ...languages, row('S1002', 'Art', 9)]
    const outcome = await principal.call('loadmarks', { schl: 'GRN', dtype: 'Results', data })
    // Rows count from 1, so the last of the four is row 4. The others are loaded all the same.
    const refused = [{ row: 4, text: 'There is no student S1002 in class 5-A.' }]
    expect(outcome.refused).toEqual(refused)
    // The rolls of a year that is over still say who was in the class.
    const turn = (by: number) =>
      store.change(() => store.withoutRules.update(Schools, 'GRN', { set: { currYear: String(Number(year) + by) } }))
    // A year further on the class lies in the past, and the student who is not in it must still be
    // refused. The count starts from the class's own year, so 0 leads back to it.
    await turn(1)
    expect(
      (await principal.call('loadmarks', { schl: 'GRN', dtype: 'Results', data: [data[3]!] })).refused,
    ).toHaveLength(1)
    await turn(0)
    const corrected = [row('S1001', 'Science', 17)]
    await principal.call('loadmarks', { schl: 'GRN', dtype: 'Results', data: corrected })
    // Takes a copy with Show in the last place but one. To show this mark alone is refused,
    // because the others of the sheet are hidden.
    const shown = [corrected[0]!.with(-2, 'Show')]
    expect(await principal.call('loadmarks', { schl: 'GRN', dtype: 'Results', data: shown })).toMatchObject({
      refused: [{ text: expect.stringMatching(/other marks .* hidden/) }],
    })
    // Science is corrected from 12 to 17 in its place, and the two languages that were not sent
    // again are kept.
    expect(sheet('GRN-S1001', 'FA1')).toMatchObject({
      status: false,
      resDetail: [
        { category: 'Practicals', markd: [{ subject: 'Science', mark: '17' }, { mark: '30' }, { mark: '20' }] },
      ],
    })
    await expect(principal.call('statusMarks', ['5-B', year, '77'], 'GRN')).rejects.toThrow('No marks of class 5-B')
    // The small letter in the class name is accepted, and the number 77 of the rows is found as
    // text.
    await principal.call('statusMarks', ['5-a', year, '77'], 'GRN')
    expect(sheet('GRN-S1001', 'FA1').status).toBe(true)
    await principal.call('delMarks', ['5-A', year, '77'], 'GRN')
    expect(sheet('GRN-S1001', 'FA1')).toBeUndefined()
  })
})

test('a deleted student leaves neither marks nor report cards to the next of that number', async () => {
  const { _id: studentID = '', studentID: number = '' } = classNamed('8').studentList!.at(-1)!
  const traces = () => [
    store.count(ResultSheets, { studentID }),
    store.find(MarkSheets).filter(sheet => JSON.stringify(sheet).includes(`"${number}"`)).length,
  ]
  // There must be something of both kinds to begin with, or the zeros at the end would prove
  // nothing.
  expect(traces()).not.toContain(0)
  await payUp(store, studentID)
  await principal.remove('Student', studentID)
  expect(traces()).toEqual([0, 0])
})

test('a subject is known by its code: two of one name stay two, and a renamed elective stays chosen', async () => {
  const { _id } = classNamed('2')
  const course = (subId: string, subject: string, subjectCategory: string, elective = false) => ({
    subId,
    subject,
    subjectCategory,
    elective,
    assessmentType: 'sub',
    teacherId: '',
  })
  // Both are called Art and differ in code and category. French is an elective, which matters once
  // its name changes.
  const subList = [
    course('ART', 'Art', 'Arts'),
    course('ART-2', 'Art', 'Hobbies'),
    course('FRE', 'French', 'Languages', true),
  ]
  // The choice is stored as code and name together, and it keeps the old name after the renaming
  // below.
  const studentList = classNamed('2').studentList!.map(line => ({ ...line, electives: ['FRE-French'] }))
  const change = (set: Partial<Classyear>) => store.change(() => void store.withoutRules.update(Classes, _id, { set }))
  // Takes over the terms of class 5, so that UT1 can be used.
  await change({ subList, studentList, termList: classNamed('5').termList })
  for (const [subId, mark] of [
    ['ART', 80],
    ['ART-2', 40],
    ['FRE', 0],
  ] as const)
    await principal.call('internalR2', testOf(classNamed('2'), 'UT1', subId, subId, 100, [mark, 50]))
  for (const { _id: id } of sheetsOf(classNamed('2'), 'Draft'))
    await principal.call('finalStdMarks', { classId: _id, id }, 'GRN')
  // The name changes after the marks are final, while the code and the students' choices stay as
  // they were.
  await change({ subList: subList.map(each => (each.subId === 'FRE' ? { ...each, subject: 'Français' } : each)) })

  await principal.call('intResJob2', { ctype: 'PrepLoad', c1desc: 'Report', cclass: _id })
  const report = sheetsOf(classNamed('2'), 'PrepLoad').at(-1)!
  await principal.call('loadStdMarks', { classId: _id, id: report._id }, 'GRN')
  const [table] = (await standingOf(studentList[0]!, classNamed('2'))).radar!
  // The category is added to tell the two subjects of one name apart. French stays in the table
  // with its new name, and a mark of 0 is a mark, not an absence.
  expect(table!.table1.map(line => line.slice(0, 2))).toEqual([
    ['Art (Arts)', 80],
    ['Art (Hobbies)', 40],
    ['Français', 0],
  ])
})

/**
 * Takes the teacher off class 5. Two rows use it, so the teacher has to be put back before each.
 */
const takeOff = () => principal.call('removeTeacher', 'E104', classNamed('5')._id, 'GRN', 'remove')
test.each<[string, () => Promise<unknown>]>([
  ['was taken off the class', takeOff],
  ['came and left on one day', takeOff],
  [
    'has left the school',
    () => principal.call('removeEmp', { idSelected: 'GRN-E104', lastDate: dateOf(addDays(today(), -1)) }),
  ],
])('a draft whose writer %s is finished by the management or the class teacher', async (description, leave) => {
  const { _id: classId } = classNamed('5')
  // Adds the teacher anew at the start of each row, since the row before may have taken them off.
  const serving = { schoolID: 'GRN', class: classId, teacherID: 'GRN-E104', role: 'Class-Teacher' }
  await principal.call('insertTeachersToClass', serving)
  // The row's text also names the test, which keeps the drafts of the three rows apart in the one
  // class.
  await (await as('teacher')).call('internalR2', testOf(classNamed('5'), 'ANNUAL', 'ENG', description, 20, [9]))
  const draft = () => store.first(MarkSheets, { classId, description, termId: 'ANNUAL' })!
  const finish = () => principal.call('finalStdMarks', { classId, id: draft()._id }, 'GRN')
  // While the writer is still with the class, the principal is refused. That makes the leaving
  // below the reason why the same call succeeds later.
  await expect(finish()).rejects.toThrow(notYours)
  await leave()
  principal.subscribe('intResListOne', 'GRN', classId, draft()._id)
  // The sheet that the principal receives says by itself that it may be finished now.
  expect(principal.holds(MarkSheets).find(sheet => sheet._id === draft()._id)).toMatchObject({ mayFinish: true })
  await finish()
  expect(draft().status).toBe('Final')
})
