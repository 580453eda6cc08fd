import type { Doc } from '../collections.ts'
import type { Day } from '../days.ts'
import { anything, choice, hidden, lines, type RecordOf, record, required, text } from '../fields.ts'
import { kind, shaped } from '../kind.ts'
import { mainAmong } from '../people/mainClass.ts'
import type { Student } from '../people/student.ts'

const option = <const V extends string>(value: V, label: string) => ({ value, label })

// What the family says of a day

const radio = { input: 'radio', clears: true } as const
const time = { input: 'time', like: /^\d\d:\d\d(:\d\d)?$/, message: 'is not a time of day' } as const
const howOften = [option('Verymuch', 'Very much'), 'Sometimes', 'Never'] as const
const reason = 'Please state reason for not completing'

export const ParentAnswers = record({
  sleepTime: text('My Child went to bed at', time),
  upTime: text('My Child got up at', time),
  brushedTeeth: choice('', ['Once', 'Twice'], radio),
  yoga: choice('Did do Yoga?', ['Yes', 'No'], radio),
  breakfast: choice('', [option('Had', 'Had breakfast'), 'Refused'], radio),
  homework: choice('', [option('Yes', 'Completed'), option('No', 'Did not do')], radio),
  homeworkReason: lines(reason, 3, { when: { homework: 'No' } }),
  assignments: choice(
    'Completion of Assignments',
    [
      option('Independent', 'Worked Independently'),
      option('Supervision', 'Did under Supervision'),
      option('Failed', 'Failed to do the work'),
    ],
    radio,
  ),
  assignmentsReason: lines(reason, 3, { when: { assignments: 'Failed' } }),
  helpfulAtHome: choice('Helpful at home', howOften, radio),
  respectful: choice('Respectful to elders at home', howOften, radio),
  parentRemark: lines('Parents Remark'),
})
export type ParentAnswers = RecordOf<typeof ParentAnswers>

export const moods = (['Exciting', 'Happy', 'Lazy', 'Sad', 'Angry'] as const).map(mood => ({
  ...option(mood, mood),
  picture: `/emoji/${mood.toLowerCase()}.png`,
}))

export const StudentAnswers = record({ dayAtSchool: choice('My Day at School', moods, radio) })
export type StudentAnswers = RecordOf<typeof StudentAnswers>

// What teachers say of it. A new entry starts with the first choice of each list.

const needsImprovement = option('NeedsImprovement', 'Needs improvement')
const food = ['Excellent', 'Good', 'Satisfactory', needsImprovement] as const

export const TeacherBlock = record({
  Punctuality: required(
    choice('', [option('OnTime', 'On time'), option('CameLate', 'Came late'), option('AlwaysLate', 'Always late')]),
  ),
  Turnout: required(
    choice('', [option('SmartToday', 'Smart today'), option('NotUptoMark', 'Not upto Mark'), needsImprovement]),
  ),
  Healthy: required(choice('', food)),
  Nutritious: required(choice('', food)),
  Brought: required(choice('Brought Accessories', ['Yes', 'No'])),
  Remark: lines(),
})
export type TeacherBlock = RecordOf<typeof TeacherBlock>

export const ScoreBlock = record({ Gkscore: text('Score', { max: 3 }) })
export type ScoreBlock = RecordOf<typeof ScoreBlock>

export const SubjectBlock = record({
  Completion: required(choice('Work Completion', ['Completed', 'InComplete', 'NeverDid'])),
  Performance: required(
    choice('In Class Performance', [
      option('Good', 'Good interactive'),
      'Attentive',
      option('NotInterested', 'Not Interested'),
      'Distracted',
    ]),
  ),
  Materials: required(choice('Missed Materials', [option('All', 'Brought All'), 'Book', 'Stationary', 'Notebook'])),
  RemarkSubject: lines('Remarks'),
})
export type SubjectBlock = RecordOf<typeof SubjectBlock>

// The records. In both, every further field is a subject's and bears its name.

interface DiaryRecord extends Doc {
  type: 'diary'
  sdate: Day
  schoolId: string
  classId: string
}

export interface StudentDiary extends DiaryRecord {
  /** The student's number in the school, and the id of the record. */
  stdID: string
  studentId: string
  parent?: ParentAnswers
  student?: StudentAnswers
  teacher?: TeacherBlock
  score?: ScoreBlock
}
export const StudentDays = kind('StudentDiary', { type: 'diary' }, 'schoolId', shaped<StudentDiary>())

interface DiaryStatus extends Record<'parent' | 'student' | 'teacher' | 'subject', boolean> {
  studentID: string
  studentName: string
}

/** By the students' numbers. */
export type Blocks = Record<string, Record<string, string | undefined>>

export interface ClassDiaryDay extends DiaryRecord {
  alist: DiaryStatus[]
  teacher?: Blocks
  score?: Blocks
}
export const ClassDays = kind('ClassOther', { type: 'diary' }, 'schoolId', shaped<ClassDiaryDay>())

const ownFields = '_id type sdate schoolId classId stdID studentId alist parent student teacher score'.split(' ')

/** A subject of any other name would overwrite what the records themselves hold. */
export const canBeSubject = (name: string) => !!name && !ownFields.includes(name) && !(name in Object.prototype)

export const subjectsIn = (diary: StudentDiary | undefined): [name: string, block: SubjectBlock][] =>
  Object.entries(diary ?? {}).filter(([name]) => canBeSubject(name)) as [string, SubjectBlock][]

/** What the grids of a day are kept under. */
export const isGrid = (name: string) => ['teacher', 'score'].includes(name) || canBeSubject(name)

/** What was entered under "teacher", "score" or the name of a subject. */
export const blocksIn = (day: ClassDiaryDay | undefined, name: string): Blocks | undefined =>
  new Map(Object.entries(day ?? {})).get(name)

/** A line of a grid that was sent with nothing in it is no entry. */
const isFilled = (block: object | undefined) =>
  Object.entries(block ?? {}).some(([name, value]) => name !== 'studentID' && value != null && value !== '')

export const enteredIn = (diary: StudentDiary | undefined) => ({
  parent: isFilled(diary?.parent),
  student: isFilled(diary?.student),
  teacher: isFilled(diary?.teacher),
  score: isFilled(diary?.score),
  subject: subjectsIn(diary).length > 0,
})

/** Whether the teachers have entered anything, or this. What families say is no sign that the class met. */
export const isKeptByTeachers = (day: ClassDiaryDay | undefined, name?: string) =>
  Object.keys(day ?? {})
    .filter(each => (name ? each === name : isGrid(each)))
    .some(each => Object.values(blocksIn(day, each) ?? {}).some(isFilled))

/** The day of whoever wasn't at school: what a grid says of it was entered before anybody knew. */
export const asAbsent = (diary: StudentDiary) =>
  Object.fromEntries(Object.entries(diary).filter(([name]) => !isGrid(name))) as unknown as StudentDiary

/** The class in which a student's diary is kept. */
export const diaryClassOf = ({ currClasses = [] }: Student) =>
  (mainAmong(currClasses) ?? currClasses.find(each => each.type !== 'BusRoute'))?.classId

// What is sent

const update = { schoolId: required(text('', hidden)), sdate: required(text('Date', hidden)) }

export const FamilyUpdate = record({
  ...update,
  dtype: required(choice('', ['dairyParentO', 'dairyStudentO'])),
  studentID: required(text()),
  ...ParentAnswers.entries,
  ...StudentAnswers.entries,
})

export const GridUpdate = record({
  ...update,
  classId: required(text()),
  dtype: choice('', ['dairyTeacher', 'dairyScore', 'dairySubject']),
  subject: text(),
  arec: anything<Blocks>(),
})
export type GridUpdate = RecordOf<typeof GridUpdate>
