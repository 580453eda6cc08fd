import type { FeedbackFlag } from './open.ts'
import { blockFrom, type Question } from './questions.ts'

/** The kinds of feedback that are followed student by student. */
export type SubType =
  'TeacherStudent' | `Parent${'School' | 'Teacher' | 'Student'}` | `Student${'School' | 'Teacher' | 'Self' | 'Student'}`

interface Questionnaire {
  heading: string
  questions: Question[]
  /** Participants fill it where the campaign has this flag. Without one it is for the staff, from the status grid. */
  flag?: FeedbackFlag
  /** What an answer marks as done for its student. */
  subType?: SubType
}

const launched = (flag: FeedbackFlag, heading: string, subType?: SubType): Questionnaire => ({
  heading,
  questions: blockFrom('question1'),
  flag,
  subType,
})

export const launchForms = {
  fsklStudent: launched('sklStudent', 'Feedback about School - Student', 'StudentSchool'),
  fstdStudent: launched('stdStudent', 'Feedback about Peers - Student', 'StudentStudent'),
  fteachStudent: launched('teachStudent', 'Feedback about Teacher - Student', 'StudentTeacher'),
  fstdSelf: launched('stdSelf', 'Self Feedback - Student', 'StudentSelf'),
  fstdParent: launched('stdParent', 'Feedback about ward - Parent', 'ParentStudent'),
  fteachParent: launched('teachParent', 'Feedback about Teacher - Parent', 'ParentTeacher'),
  fsklParent: launched('sklParent', 'Feedback about School - Parent', 'ParentSchool'),
  fsklTeacher: launched('sklTeacher', 'Feedback about School - Teacher'),
  fstdTeacher: launched('stdTeacher', 'Feedback about Student - Teacher', 'TeacherStudent'),
  fteachTeacher: launched('teachTeacher', 'Feedback about Colleague - Teacher'),
  bteachSelf: launched('teachSelf', 'Self Feedback - Teacher'),
}

const inColumn = (column: string, subType: SubType, first: Question) => ({
  column,
  heading: `${column} Feedback`,
  questions: blockFrom(first),
  subType,
})

/** In the order of the status grid's columns. */
export const gridForms = {
  teacherFeedback: inColumn('Teacher', 'TeacherStudent', 'question1'),
  parentSchoolFeedback: inColumn('Parent-School', 'ParentSchool', 'question6'),
  parentTeacherFeedback: inColumn('Parent-Teacher', 'ParentTeacher', 'question36'),
  parentStudentFeedback: inColumn('Parent-Student', 'ParentStudent', 'question26'),
  studentSchoolFeedback: inColumn('Student-School', 'StudentSchool', 'question31'),
  studentTeacherFeedback: inColumn('Student-Teacher', 'StudentTeacher', 'question21'),
  studentSelfFeedback: inColumn('Student-Self', 'StudentSelf', 'question41'),
  studentPeerFeedback: inColumn('Student-Peer', 'StudentStudent', 'question11'),
}

export type FormName = keyof typeof launchForms | keyof typeof gridForms
export const questionnaires: Record<FormName, Questionnaire> = { ...launchForms, ...gridForms }
export const isFormName = (name: string): name is FormName => Object.hasOwn(questionnaires, name)

/** The questions on teaching need an answer to the first; of the others, any one will do. */
export function answerProblem({ questions }: Questionnaire, answers: Partial<Record<Question, unknown>>) {
  const needed = questions[0] === 'question1' ? questions.slice(0, 1) : questions
  return needed.some(question => answers[question]) ? undefined : { [questions[0]!]: 'Select answer' }
}
