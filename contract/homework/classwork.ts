import type { Doc } from '../collections.ts'
import { choice, files, hidden, moment, number, type RecordOf, record, required, rich, text } from '../fields.ts'
import { kind, shaped } from '../kind.ts'
import { grade, webAddress } from './content.ts'

export const [draft, active, closed, deleted] = ['1', '2', '3', '4'] as const

export const workTypes = [
  { value: 'Read', label: 'Reading Assignment' },
  { value: 'EvalN', label: 'Response required - no Evaluation' },
  { value: 'EvalY', label: 'Response required - Evaluation' },
] as const

export const ClassworkSchema = record({
  schoolID: required(text('', hidden)),
  classID: required(text('', hidden)),
  workTitle: required(text('Title')),
  subId: text('Subject'),
  lesson: text('Lesson/Chapter'),
  subtopic: text('Sub Topic/Section'),
  keywords: text('Key Concepts/Key words'),
  gradeId: grade('Grade/Class'),
  workDesc: required(rich('Description', 200)),
  imageLink: webAddress('Image Link(.jpg file to appear in the content)'),
  fileURL: files('Choose Resource', { directive: 'otherLoad' }),
  workType: required(choice('Type', workTypes)),
  status: required(
    choice('Status', [
      { value: draft, label: 'Draft' },
      { value: active, label: 'Make it Active' },
      { value: closed, label: 'Close' },
      { value: deleted, label: 'Delete' },
    ]),
  ),
  submissionDate: required(moment('To be done by')),
  workSummDesc: rich('Final Summary', 200),
  rating: number('', { min: 0, max: 5, whole: true }),
})

/**
 * A piece of work for a class. With a `parentId` it belongs to that work: a comment when `noComments` is set, a
 * response when `noResponse` is.
 */
export type Classwork = RecordOf<typeof ClassworkSchema> &
  Doc &
  Partial<{
    classYear: string
    subject: string
    /** The account. */
    creationId: string
    creationDate: Date
    creationBy: string
    creationUrl: string
    createdUserName: string
    active: boolean
    evaluated: boolean
    /** Whether whoever reads it may rate the responses and sum up. */
    mayFinish: boolean
    parentId: string
    noComments: boolean
    noResponse: boolean
    /** The rating is of a response that this one has replaced. */
    ratedEarlier: boolean
    /** The item of the school's repository that it is a copy of. */
    parentrepoId: string
    /** For whom a comment or a response was written, by the id of the record. */
    studentID: string
    studentName: string
    employeeId: string
    teacherName: string
  }>
export const ClassworkItems = kind('Classwork', {}, 'schoolID', shaped<Classwork>(ClassworkSchema))

/** A comment or a response, as it is written. The rest comes from the work and from the session. */
export const PostSchema = record({
  parentId: required(text('', hidden)),
  workDesc: required(rich('Description', 160)),
})

export const wantsResponses = ({ workType }: Classwork) => workType !== 'Read'

export const repositoryProblem = ({ gradeId, subId, lesson }: Classwork) =>
  gradeId && subId && lesson ? undefined : 'Make sure Grade, Subject and Lesson details are entered'

/** What its writer can change later. */
export const editedFields = [
  'workTitle',
  'workDesc',
  'subId',
  'lesson',
  'subtopic',
  'keywords',
  'gradeId',
  'imageLink',
  'fileURL',
  'workType',
  'status',
  'submissionDate',
] as const
