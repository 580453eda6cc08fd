/*
 * Shows one student's diary of one day as a stack of cards, to be read and not changed. The diary
 * is split into the blocks of student, parent, teacher, test score and subjects; each is turned
 * into pairs of topic and entry, which one helper draws as a table. Stored values become pictures
 * or family-friendly words on the way, by lookup tables. A block without an entry gets a line that
 * says so, and without any diary a single notice takes the place of everything.
 */
import type { ComponentChildren } from 'preact'
import { formatDay } from '../../../contract/days.ts'
import {
  enteredIn,
  moods,
  ParentAnswers,
  type SubjectBlock,
  subjectsIn,
  type TeacherBlock,
} from '../../../contract/diary/entries.ts'
import { lookOf } from '../../../contract/fields.ts'
import { studentCalled } from '../../../contract/people/names.ts'
import { labelOf } from '../../kit/form/options.ts'
import { Card } from '../../kit/Page.tsx'
import { Missing } from '../../kit/states.tsx'
import { Table } from '../../kit/Table.tsx'
import { type StudentDay, useStudentDay } from './DayParts.tsx'

/**
 * The first part is the row's label, the second whatever its cell is to render.
 */
type Topic = [topic: string, entry: ComponentChildren]
type ByValue = Record<string, string>

/** Stored values with their pictures, by the names of the files. */
const emoji = {
  mood: Object.fromEntries(moods.map(({ value }) => [value, value.toLowerCase()])),
  yesNo: { Yes: 'yes', No: 'no', Had: 'yes', Refused: 'no' },
  food: { Excellent: 'good', Good: 'attentive', Satisfactory: 'notinterested', NeedsImprovement: 'distracted' },
  completion: { Completed: 'completed', InComplete: 'incomplete', NeverDid: 'neverdid' },
  performance: { Good: 'good', Attentive: 'attentive', NotInterested: 'notinterested', Distracted: 'distracted' },
  materials: { All: 'brought', Book: 'books', Stationary: 'stationary', Notebook: 'notebook' },
}

/** What teachers chose, in words for the family. */
const words = {
  punctuality: { OnTime: 'Came on Time', CameLate: 'Came Late', AlwaysLate: 'Always Late' },
  turnout: { SmartToday: 'Smart Today', NotUptoMark: 'Not upto Mark', NeedsImprovement: 'Needs Improvement' },
}

/**
 * The value stands beside its picture, which therefore has an empty `alt`. "NeedsImprovement" in
 * `emoji.food` gives `/emoji/distracted.png` and the text itself. A value that the table lacks
 * shows as text alone, and a missing one leaves the cell blank.
 */
const pictured = (pictures: ByValue, value = '') => (
  <>
    {pictures[value] && <img src={`/emoji/${pictures[value]}.png`} alt="" class="inline size-5 align-text-bottom" />}{' '}
    {value}
  </>
)

/** In the words in which it was chosen. */
const chosen = (said: ParentAnswers, name: keyof ParentAnswers, reason?: string) => [
  said[name] && labelOf(lookOf(ParentAnswers.entries[name]).choices, said[name]),
  reason && `\nReason: ${reason}`,
]

/**
 * Times and teeth show as stored. Homework and assignments also pass a reason, which adds a
 * "Reason:" line only where one was given.
 */
const parentTopics = (said: ParentAnswers): Topic[] => [
  ['Slept at', said.sleepTime],
  ['Woke up at', said.upTime],
  ['Brushed Teeth', said.brushedTeeth],
  ['Did Yoga', pictured(emoji.yesNo, said.yoga)],
  ['Had breakfast', pictured(emoji.yesNo, said.breakfast)],
  ['Did Homework', chosen(said, 'homework', said.homeworkReason)],
  ['Did Assignments', chosen(said, 'assignments', said.assignmentsReason)],
  ['Is helpful at home', chosen(said, 'helpfulAtHome')],
  ['Is respectful', chosen(said, 'respectful')],
]

/**
 * Punctuality and turnout are replaced by the wording in `words`: "CameLate" reads "Came Late". A
 * value without wording there leaves its cell empty. The food answers keep their stored text and
 * get a picture.
 */
const teacherTopics = (said: TeacherBlock): Topic[] => [
  ['Is punctual?', words.punctuality[said.Punctuality]],
  ['Dressing and turnout to class?', words.turnout[said.Turnout]],
  ['Food - was it healthy?', pictured(emoji.food, said.Healthy)],
  ['Food - was it nutritious?', pictured(emoji.food, said.Nutritious)],
  ['Food - brought all items?', pictured(emoji.yesNo, said.Brought)],
  ['Food - remarks?', said.Remark],
]

/**
 * Made once for each subject. Pictures differ by table even for the same word: "Good" is `good`
 * under performance, but `attentive` under food.
 */
const subjectTopics = (said: SubjectBlock): Topic[] => [
  ['Homework Completion', pictured(emoji.completion, said.Completion)],
  ['Performance in class', pictured(emoji.performance, said.Performance)],
  ['Brought materials for class', pictured(emoji.materials, said.Materials)],
  ['Remarks from Teacher', said.RemarkSubject],
]

/** All that a student's diary holds of one day. */
export function DaySummary({ of }: { of: StudentDay }) {
  // The hook has to run before the early return below, so that each render calls the same hooks.
  const { asked, diary } = useStudentDay(of)
  if (!diary) return <Missing of={asked}>No details present</Missing>
  const { student, parent, teacher, score } = diary
  const subjects = subjectsIn(diary)
  const entered = enteredIn(diary)

  // The title doubles as the key. Subject cards have the subject's name in it, which tells them
  // apart in the mapped list.
  const block = (title: string, topics: Topic[]) => (
    <Card key={title} title={`${title} ${of.day}`}>
      <div class="[&_table]:table-fixed">
        <Table
          rows={topics}
          columns={[
            ['Topic', ([topic]) => topic],
            ['Entry', ([, entry]) => <span class="wrap-anywhere">{entry}</span>],
          ]}
        />
      </div>
    </Card>
  )
  // Stands in for a card, so that a reader sees that nothing was entered rather than wonder where
  // the part is.
  const absent = (what: string) => <p class="text-base-content/70 text-sm">{`No ${what} for ${formatDay(of.day)}`}</p>
  // For student and parent the block alone isn't enough: `enteredIn` must count it as entered too.
  // For teacher and score it is enough that the block exists. Subjects come last, a card for each,
  // or one line when there are none.
  return (
    <>
      {student && entered.student
        ? block('Entry by Student for', [['How was your day at School?', pictured(emoji.mood, student.dayAtSchool)]])
        : absent('entry by Student')}
      {parent && entered.parent ? block('Entry by Parent for', parentTopics(parent)) : absent('entry by Parent')}
      {teacher ? block('Teacher feedback for Student on', teacherTopics(teacher)) : absent('entry by Teacher')}
      {score ? block('Test score for', [['Score', score.Gkscore]]) : absent('test score')}
      {subjects.map(([name, said]) => block(`${name} feedback for Student on`, subjectTopics(said)))}
      {!subjects.length && absent('subject feedback')}
    </>
  )
}

/**
 * Takes the same `StudentDay` as the summary, so title and content can be given one object.
 */
export const summaryTitle = ({ studentID, studentName, day }: StudentDay) =>
  `Diary Entry for ${studentID} ${studentCalled({ studentName, studentID })} on ${day}`
