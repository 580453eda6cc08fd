/*
 * Fills the sample's store with results for a few classes. Each student draws one gift, which
 * steers all their marks, so a strong student stays strong across tests. For each class the final
 * mark sheets go in first, then the summaries, then the reports, and the sample days follow the
 * same order: the Half-Yearly is entered at -20, consolidated at -18 and reported at -16. One
 * class also gets two draft sheets and an olympiad result.
 */
import type { Classyear, subTObj } from '../../contract/classes/classyear.ts'
import { Classes } from '../../contract/classes/kinds.ts'
import { dayOf } from '../../contract/days.ts'
import { Employees } from '../../contract/people/kinds.ts'
import { MarkSheets, ResultSheets } from '../../contract/results/kinds.ts'
import type { StudentMarks } from '../../contract/results/records.ts'
import type { Sample } from '../sample/sample.ts'
import { prepareReport } from './job.ts'
import { enterMarks } from './markSheets.ts'
import { handOut, loadReport, show } from './resultSheets.ts'
import { consolidate } from './summaries.ts'

/** The classes of the sample's families, and one to compare with, halfway through their year. */
export default function results(sample: Sample) {
  for (const name of ['5-A', '5-B', '2-A', '8-A']) {
    const aClass = sample.get(Classes, `GRN-${sample.year}-${name}`)
    if (!aClass.studentList!.length) continue
    // With chance() between 0 and 1, gifts run from 0.5 to 0.93. The keys are bare student ids,
    // without the GRN- prefix.
    const gifts = new Map(aClass.studentList!.map(each => [each.studentID!, 0.5 + 0.43 * sample.chance()]))
    const taught = aClass.subList!.filter(each => !each.elective)
    // Only 5-A sits UT1; the other classes start at the Half-Yearly. The Unit Test 1 report
    // further down is therefore issued for 5-A alone.
    for (const test of name === '5-A' ? held : held.slice(1))
      for (const subject of taught) finalTest(sample, aClass, subject, test, gifts)
    consolidate(sample.as('principal'), aClass, sample.at(-18))
    if (name !== '5-B') reports(sample, aClass)
    if (name !== '5-A') continue
    // These two sheets stay drafts and come after consolidate. The subjects are picked by
    // position, so 5-A needs at least three that are not elective.
    enter(sample, aClass, taught[0]!, spelling, gifts)
    enter(sample, aClass, taught[2]!, tables, gifts)
    olympiad(sample, aClass, gifts)
  }
}

/**
 * The day counts from the sample's own day, so -21 lies three weeks before it.
 */
type Test = [termId: string, description: string, long: string, maxMarks: number, day: number]
/** How well each student does, from 0 to 1. */
type Gifts = Map<string, number>

const held: Test[] = [
  ['UT1', 'Unit Test 1', 'The first three lessons', 25, -70],
  ['HALF', 'Half-Yearly', 'All lessons of the first half of the year', 80, -21],
]
const spelling: Test = ['UT2', 'Spelling', 'Forty words from the reader', 20, -2]
const tables: Test = ['UT2', 'Tables', 'Multiplication up to twenty', 20, -3]

const remarksOn = (share: number) =>
  share > 0.75
    ? ['Careful and complete work.', 'Explains ideas clearly.', 'A pleasure to teach.']
    : ['Should revise a little every day.', 'Understands, but hurries.', 'Is making steady progress.']

function enter(sample: Sample, aClass: Classyear, subject: subTObj, test: Test, gifts: Gifts) {
  const [termId, description, descriptionLong, maxMarks, day] = test
  const isGraded = subject.assessmentType === 'sub'
  const stdMarks = aClass.studentList!.map(({ studentID, studentName }): StudentMarks => {
    // The share strays up to 0.12 either side of the gift and is capped at 1, so no mark exceeds
    // maxMarks.
    const share = Math.min(1, gifts.get(studentID!)! + 0.24 * (sample.chance() - 0.5))
    const row = { stdId: studentID!, stdName: studentName!, mark: 0, mark100: 0 }
    // Graded subjects carry only a grade, and their mark stays 0.
    if (isGraded) return { ...row, markGrade: share > 0.7 ? 'A' : 'B' }
    if (sample.chance() < 0.015) return { ...row, stdInEx: 'Exclude', stdRemarks: 'Was ill on the day of the test.' }
    const stdRemarks = termId === 'HALF' && sample.chance() < 0.4 ? sample.pick(remarksOn(share)) : undefined
    // Rounds to the nearest half mark: a share of 0.83 out of 80 is 66.4, doubled and rounded to
    // 133, giving 66.5.
    return { ...row, mark: Math.round(2 * share * maxMarks) / 2, stdRemarks }
  })
  const teacher = sample.as('teacher')
  const { teacherName, _id: teacherId } = sample.get(Employees, `GRN-${subject.teacherId}`)
  const sheet = enterMarks(
    // The principal types for the teachers who have no sign-in.
    teacher.asker.role?.employeeId === subject.teacherId ? teacher : sample.as('principal'),
    aClass,
    {
      termId,
      subId: subject.subId,
      description,
      descriptionLong,
      maxMarks,
      stdMarks,
      status: 'Draft',
      observationDate: dayOf(sample.day(day)),
      ...(isGraded ? { typeOfMark: 'Grade', markRange: 'A-C' } : { typeOfMark: 'Mark', markRange: `0-${maxMarks}` }),
    },
    sample.at(day + 1, '15:00'),
  )
  // Stored again so that the sheet names the subject's own teacher even when the principal entered
  // it.
  return sample.store.withoutRules.put(MarkSheets, { ...sheet, teacherName, teacherId })
}

/** The summaries are reckoned once, when all tests are in. */
function finalTest(sample: Sample, ...test: [Classyear, subTObj, Test, Gifts]) {
  // The status must follow the spread, or the Draft set in enter would win.
  sample.store.withoutRules.put(MarkSheets, { ...enter(sample, ...test), status: 'Final' })
}

const comments = [
  'Takes part gladly in all that we do, and helps others without being asked.',
  'Has grown in confidence this term. Reading aloud at home would help further.',
  'Works steadily, and asks good questions.',
]

/** Two reports that the families have, and one that is still hidden from them. */
function reports(sample: Sample, aClass: Classyear) {
  const { store, at, pick } = sample
  // The leading dash keeps a class such as 15-A from matching.
  const acting = sample.as(aClass._id.endsWith('-5-A') ? 'teacher' : 'principal')
  const issue = (c1desc: string, typeOfMarks: string, day: number, termOrder?: string) => {
    const c1section = [
      { desc: 'Scholastic Areas', termOrder, typeOfMarks, subjectOrder: 'ENG,HIN,MAT,SCI,SOC,COM' },
      { desc: 'Activities', termOrder, typeOfMarks: 'G', subjectOrder: 'ART,PHY' },
    ]
    return loadReport(acting, prepareReport(acting, aClass, { c1desc, c1section }, at(day)), at(day))
  }
  const teacherCommentDt = at(-15)
  for (const sheet of issue('Half-Yearly Report', 'A', -16))
    store.put(ResultSheets, { ...sheet, status: true, teacherComment: pick(comments), teacherCommentDt })
  if (!aClass._id.endsWith('-5-A')) return
  show(store, issue('Unit Test 1 Result', 'P', -64, 'UT1'))
  issue('Grades so far', 'G', -1)
}

/** A result that came ready-made. */
function olympiad(sample: Sample, { _id: classId, class1, section }: Classyear, gifts: Gifts) {
  // A mark is at most 50 * 0.93 * 1.05, about 48.8, so it stays within 50. All marks of a paper
  // are reckoned before any sheet is made, because markrange gives the highest and lowest of the
  // whole class, highest first.
  const papers = ['Mathematics', 'Science', 'Reasoning'].map(subject => {
    const marks = new Map([...gifts].map(([id, gift]) => [id, Math.round(50 * gift * (0.8 + 0.25 * sample.chance()))]))
    return { subject, marks, markrange: `${Math.max(...marks.values())}-${Math.min(...marks.values())}` }
  })
  const common = { schoolId: 'GRN', classId, class1, section, currYear: sample.year, status: true }
  for (const id of gifts.keys()) {
    const markd = papers.map(({ subject, marks, markrange }) => ({ subject, markrange, mark: `${marks.get(id)}/50` }))
    const resDetail = [{ category: 'Written Papers', markd }]
    // The prefix turns the bare id from gifts into the full student id.
    const sheet = { ...common, studentID: `GRN-${id}`, resType: 'City Olympiad', reference: 'OLY1', resDetail }
    handOut(sample.as('principal'), sheet, undefined, sample.at(-40))
  }
}
