import type { Classyear } from '../classes/classyear.ts'
import { presentIn, presentOn } from '../classes/stays.ts'
import { code } from '../codes.ts'
import type { Doc } from '../collections.ts'
import { dayOf, schoolDay } from '../days.ts'
import { hidden, type RecordOf, record, required, text, yesNo } from '../fields.ts'
import { kind, shaped } from '../kind.ts'
import { period } from './period.ts'
import type { SubType } from './questionnaires.ts'
import { type Answers, FeedbackQuestionSchema } from './questions.ts'

const flag = (label: string) => yesNo(label, { input: 'select' })

export const ClassFeedbackSchema = record({
  schoolId: text('', hidden),
  type: text('', hidden),
  classId: required(text('Class Id', hidden)),
  code: code('Feedback Code'),
  desc: required(text('Description')),
  ...period,
  sklParent: flag('Parents can give feedback on School'),
  sklTeacher: flag('Teachers can give feedback on School'),
  sklStudent: flag('Students can give feedback on School'),
  teachParent: flag('Parents can give feedback for a Teacher'),
  teachTeacher: flag('Teachers can give feedback for a Teacher(Peer)'),
  teachStudent: flag('Students can give feedback for a Teacher'),
  teachSelf: flag('Self feedback can be given by a Teacher'),
  stdParent: flag('Parents can give feedback for their ward'),
  stdTeacher: flag('Teachers can give feedback for a Student'),
  stdStudent: flag('Students can give feedback for their Peers'),
  stdSelf: flag('Self feedback can be given by a Student'),
})

/** A campaign that asks the people around a class for feedback. */
export interface ClassFeedback extends Doc, RecordOf<typeof ClassFeedbackSchema> {
  class1: string
  section?: string
  year: string
  createdDt: Date
  createdId: string
  /** It is open to those whom it asks. */
  launch?: boolean
}
export const FeedbackRounds = kind('Classptm', { type: 'ptm' }, 'schoolId', shaped<ClassFeedback>(ClassFeedbackSchema))

/** A campaign that is over has asked those who were in its class then. */
export const studentsAsked = ({ endDate }: ClassFeedback, aClass: Classyear | undefined) =>
  dayOf(endDate) < schoolDay() ? presentOn(aClass, endDate) : presentIn(aClass)

/** Whether one kind of feedback has been given for one student. */
interface FeedbackStatus extends Doc {
  type: 'Main'
  schoolID: string
  feedbackRef: string
  /** The number in the school. */
  studentId: string
  subType: SubType
  feedback?: boolean
}
export const FeedbackStatuses = kind('Feedback', { type: 'Main' }, 'schoolID', shaped<FeedbackStatus>())

/** One filled questionnaire. */
export interface FeedbackAnswer extends Doc, Answers {
  type: 'feedback'
  classId?: string
  subType?: SubType
  creationId?: string
  creationBy?: string
  creationDate?: Date
}
const answer = shaped<FeedbackAnswer>(FeedbackQuestionSchema)
export const FeedbackAnswers = kind('Feedback', { type: 'feedback' }, 'schoolID', answer)
/** What a teacher fills in from the status grid is kept with the school's other records. */
export const TeacherAnswers = kind('SchoolOther', { type: 'feedback' }, 'schoolID', answer)
