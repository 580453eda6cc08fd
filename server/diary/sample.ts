/*
 * Fills the sample school GRN with appraisals for a chosen group of students and with mentor
 * badges for some teachers. One function returned by giver writes the appraisals: it adds the
 * class, the author and the dates, then stores the record together with what completion works out
 * for it. The awards themselves are picked by chance from two short tables. Published messages are
 * handed to awardBy at the end.
 */
import { Classes } from '../../contract/classes/kinds.ts'
import type { Appraisal } from '../../contract/diary/appraisals.ts'
import { diaryClassOf } from '../../contract/diary/entries.ts'
import { Appraisals, Badges } from '../../contract/diary/kinds.ts'
import { PublishedMessages } from '../../contract/messages/kinds.ts'
import { Employees, Students } from '../../contract/people/kinds.ts'
import type { Student } from '../../contract/people/student.ts'
import { createdByEmployee } from '../core/rights/writer.ts'
import { sampleFile } from '../sample/files.ts'
import type { Sample } from '../sample/sample.ts'
import { completion } from './appraisals.ts'
import { awardBy, giveBadge } from './praise.ts'

type Given = Pick<Appraisal, 'msgType'> & Partial<Appraisal>

const appreciations = [
  ['STAR', 'A month of steady work', 'Every piece of homework on time, and done with care.'],
  ['HELPER', 'Looked after a new classmate', 'Nobody had to ask.'],
  ['THINKER', 'A second way to solve it', 'The whole class learnt from it.'],
] as const

/**
 * Subject, rating and text, oldest first. A rating of 0 turns the entry into a negative one that
 * isn't released.
 */
const reviews = [
  ['ENG', 3, 'Reads fluently, but hurries over the full stops.'],
  ['MAT', 3, 'Knows the tables. Word problems still take long.'],
  ['ENG', 4, 'The story about the lake had a <b>real ending</b>.'],
  ['Review', 0, 'Talked through most of the assembly.'],
  ['MAT', 4, 'Fractions have clicked.'],
  ['SCI', 5, 'Asked the best question of the week.'],
  ['ENG', 5, 'Read aloud to the class with confidence.'],
  ['MAT', 5, 'Explained a problem at the board, step by step.'],
] as const

/** Badges, awards and reviews. The children of the sample sign-ins have some of each. */
export default function awards(sample: Sample) {
  const { store, all, some, chance } = sample
  const give = giver(sample)
  // Only students with a diary class qualify, since giver needs that class in the store.
  const students = all(Students).filter(each => each.schoolID === 'GRN' && each.status && diaryClassOf(each))
  const classmates = students.filter(each => diaryClassOf(each) === `GRN-${sample.year}-5-A`)
  // The first seven are there on every run, and the set drops a classmate who was picked twice.
  const known = [...new Set([...students.slice(0, 7), ...some(classmates, 12)])]

  for (const student of new Set([...known, ...some(students, students.length / 6)]))
    for (const [index, [bid, shortDesc, description]] of some(appreciations, 1 + chance() * 2).entries())
      give(student, 12 + 40 * index, {
        msgType: 'Appreciation',
        bid,
        shortDesc,
        description,
        points: 5 + Math.floor(chance() * 20),
      })

  for (const student of known) {
    const subjects = store.need(Classes, diaryClassOf(student)).subList?.map(each => each.subId) ?? []
    // The first student gets all eight, from 72 days ago (9 × 8) down to 9 days ago (9 × 1); the
    // others get a pick of them.
    const written = student === known[0] ? reviews : some(reviews, 2)
    for (const [index, [subId, rating, text]] of written.entries())
      give(student, 9 * (written.length - index), {
        msgType: 'InternalDiary',
        subId: subjects.includes(subId) ? subId : 'Review',
        description: `<p>${text}</p>`,
        ...(rating
          ? { status: 'Positive', shareReview: '2' }
          : { status: 'Negative', shareReview: '1', showHide: false }),
        rating,
      })
  }
  for (const student of known.slice(0, 3)) {
    give(student, 25, {
      msgType: 'Reco',
      shortDesc: 'Reading week',
      description: 'For reading eleven books in one week, and telling the class of the best.',
      attachFiles: [sampleFile('Library week.jpg', 'otherLoad')],
    })
    // With showHide false, giver adds no release date, so this one stays unreleased.
    give(student, 1, { msgType: 'Appreciation', shortDesc: 'A tidy classroom', points: 5, showHide: false })
  }

  mentors(sample)
  for (const message of all(PublishedMessages)) awardBy(store, message)
}

/** Gives in the student's own class. It is released unless it says otherwise. */
function giver({ store, as, at, day }: Sample) {
  const teacher = as('teacher')
  // Shared by all calls of the returned function, so that each appraisal gets an id of its own.
  let count = 0
  return (student: Student, daysAgo: number, what: Given) => {
    const classId = diaryClassOf(student) ?? ''
    // Without a class teacher head is undefined, and the teacher from the sample stays the author.
    const [head] = store.need(Classes, classId).classTeacher ?? []
    // Later spreads win: the class teacher replaces the author set before, and whatever the caller
    // passes in replaces any default. Creation is at 14:00 and release at 15:00 on the same day.
    const given: Appraisal = {
      _id: `GRN-appraisal-${++count}`,
      schoolID: 'GRN',
      classId,
      studentID: student._id,
      observationDate: day(-daysAgo),
      ...createdByEmployee(teacher, at(-daysAgo, '14:00')),
      ...(head && { creationId: head.teacherID, creationBy: head.teacherName }),
      ...(what.showHide !== false && { showHide: true, releaseDate: at(-daysAgo, '15:00') }),
      ...what,
    }
    store.put(Appraisals, { ...given, ...completion(store, given) })
  }
}

function mentors({ store, all, get, some, at, chance }: Sample) {
  const { code, desc = '', badgeUrl = '', points } = get(Badges, 'GRN-badge-MENTOR')
  const teachers = all(Employees).filter(each => each.schoolID === 'GRN' && each.designation === 'Teacher')
  // The set keeps a teacher from getting the badge twice here. A chance of 0.5 dates it 150 days
  // back.
  for (const { _id } of new Set([...teachers.slice(0, 2), ...some(teachers, 4)]))
    giveBadge(store, _id, { badgeId: code, desc, badgeUrl, points }, at(-Math.floor(chance() * 300)), 'mentors')
}
