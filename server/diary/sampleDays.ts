/*
 * Writes diary days for three sample classes, from some days back up to today. For each day fill
 * first settles which blocks the class has, then draws the contents for each child. Each child's
 * day is recorded on its own, while the same blocks are gathered by name into grids, which are
 * recorded once for the whole class.
 */
import type { Classyear } from '../../contract/classes/classyear.ts'
import { Classes } from '../../contract/classes/kinds.ts'
import { addDays, type Day, weekdayOf } from '../../contract/days.ts'
import type { Blocks, ParentAnswers, SubjectBlock, TeacherBlock } from '../../contract/diary/entries.ts'
import { Students } from '../../contract/people/kinds.ts'
import type { Sample } from '../sample/sample.ts'
import { recordClassDay, recordStudentDay } from './entries.ts'

/** The classes of the children whose mother can sign in, and for how many days they have kept a diary. */
const kept = { '5-A': 30, '2-A': 4, '8-A': 4 }

/** Some weeks of diaries. Today's has a subject and some of the families' entries; the rest is left to try. */
export default function diaries(sample: Sample) {
  for (const [name, days] of Object.entries(kept)) {
    const aClass = sample.get(Classes, `GRN-${sample.year}-${name}`)
    // Both ends count: 4 gives five dates, from four days ago to today.
    for (let offset = -days; offset <= 0; offset++) {
      const day = addDays(sample.today, offset)
      // Today is filled whatever weekday it is; earlier dates are skipped on weekdays 0 and 6.
      if (!offset || ![0, 6].includes(weekdayOf(day))) fill(sample, aClass, day)
    }
  }
}

function fill(sample: Sample, aClass: Classyear, day: Day) {
  const { store, chance, pick, some, get, today } = sample
  const isOver = day < today
  // Maps block names to functions that make a block. The choice falls once per day, so all
  // children of the class share the same subjects, but the values are drawn later for each child.
  // The teacher's block and the score exist for past days only.
  const blocks = {
    ...(isOver && { teacher: teacherSays }),
    ...(isOver && chance() < 0.7 && { score: () => ({ Gkscore: pick(['5', '6', '7', '8', '8', '9', '10']) }) }),
    ...Object.fromEntries(some(aClass.subList ?? [], isOver ? 2 : 1).map(({ subject }) => [subject, lesson])),
  }
  // Block name first, then student, as in teacher → student → block.
  const grids: Record<string, Blocks> = {}
  for (const { _id = '', studentID = '' } of aClass.studentList ?? []) {
    // Each block is made once per child and goes into both records, so the class's grid and the
    // child's own day agree.
    const own = Object.entries(blocks).map(([name, made]) => [name, { ...made(sample), studentID }] as const)
    for (const [name, block] of own) grids[name] = Object.assign(grids[name] ?? {}, { [studentID]: block })
    const eager = isOver ? 0.75 : 0.4
    // Parent and child answer by separate draws, so a day can have both, one or neither: for today
    // neither comes in 0.6 × 0.6 = 36% of cases. Their answers stay out of the grids.
    recordStudentDay(store, get(Students, _id), day, {
      ...Object.fromEntries(own),
      ...(chance() < eager && { parent: parentSays(sample) }),
      ...(chance() < eager && {
        student: { dayAtSchool: pick(['Exciting', 'Exciting', 'Happy', 'Happy', 'Happy', 'Lazy', 'Sad', 'Angry']) },
      }),
    })
  }
  // Has to follow the loop, as the grids are complete only after the last child.
  recordClassDay(store, aClass, day, grids)
}

/** The first nearly always. */
const mostly = <const T>({ chance, pick }: Sample, usual: T, ...others: T[]) => (chance() < 0.85 ? usual : pick(others))

/**
 * A value listed twice fills two of the places that pick draws from, as CameLate does here.
 */
const teacherSays = (sample: Sample): TeacherBlock => ({
  Punctuality: mostly(sample, 'OnTime', 'CameLate', 'CameLate', 'AlwaysLate'),
  Turnout: mostly(sample, 'SmartToday', 'NotUptoMark', 'NeedsImprovement'),
  Healthy: mostly(sample, 'Good', 'Excellent', 'Satisfactory', 'NeedsImprovement'),
  Nutritious: mostly(sample, 'Good', 'Excellent', 'Satisfactory'),
  Brought: mostly(sample, 'Yes', 'No'),
  Remark: mostly(sample, '', 'Shared lunch with a friend.', 'Please send a water bottle.'),
})

const lesson = (sample: Sample): SubjectBlock => ({
  Completion: mostly(sample, 'Completed', 'InComplete', 'InComplete', 'NeverDid'),
  Performance: mostly(sample, 'Good', 'Attentive', 'NotInterested', 'Distracted'),
  Materials: mostly(sample, 'All', 'Book', 'Stationary', 'Notebook'),
  RemarkSubject: mostly(sample, '', 'Asked a good question.', 'Please go over today’s page at home.'),
})

const parentSays = (sample: Sample): ParentAnswers => ({
  sleepTime: sample.pick(['20:30', '21:00', '21:30']),
  upTime: sample.pick(['06:15', '06:30', '07:00']),
  brushedTeeth: mostly(sample, 'Twice', 'Once'),
  yoga: sample.pick(['Yes', 'No'] as const),
  breakfast: mostly(sample, 'Had', 'Refused'),
  ...(sample.chance() < 0.9 ? { homework: 'Yes' } : { homework: 'No', homeworkReason: 'We had guests.' }),
  assignments: mostly(sample, 'Independent', 'Supervision'),
  helpfulAtHome: sample.pick(['Verymuch', 'Sometimes'] as const),
  respectful: mostly(sample, 'Verymuch', 'Sometimes'),
})
