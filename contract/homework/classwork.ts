import { day, files, moment, number, record, required, rich, text, yesNo } from '../fields.ts'
import { kind, type RecordOfKind } from '../kind.ts'

const grades = [...Array.from({ length: 12 }, (_, index) => `Grade${index + 1}`), 'GradeKG', 'GradePreKG', 'Others']

export const ClassworkSchema = record({
  schoolID: required(text()),
  classID: required(text()),
  classYear: required(text()),
  creationId: required(text()),
  creationDate: required(moment()),
  creationUrl: text(),
  creationBy: required(text()),
  createdUserName: required(text()),
  gradeId: text('Grade/Class', { input: 'select', choices: grades }),
  subId: text('Subject'),
  subject: text('Subject'),
  lesson: text('Lesson/Chapter'),
  subtopic: text('Sub Topic/Section'),
  keywords: text('Key Concepts/Key words'),
  fileURL: files('', { directive: 'otherLoad' }),
  workTitle: required(text('Title')),
  workDesc: required(rich('Description', 400)),
  workSummDesc: rich('Final Summary', 200),
  workType: required(
    text('Type', {
      input: 'select',
      choices: [
        { value: 'Read', label: 'Reading Assignment' },
        { value: 'EvalN', label: 'Response required - no Evaluation' },
        { value: 'EvalY', label: 'Response required - Evaluation' },
      ],
    }),
  ),
  submissionDate: required(day('To be done by')),
  imageLink: text('Image Link(.jpg file to appear in the content)'),
  noResponse: required(yesNo()),
  noComments: required(yesNo()),
  status: required(
    text('', {
      input: 'select',
      choices: [
        { value: '1', label: 'Draft' },
        { value: '2', label: 'Make it Active' },
        { value: '3', label: 'Close' },
        { value: '4', label: 'Delete' },
      ],
    }),
  ),
  rating: number('', { min: 0, max: 5 }),
  active: required(yesNo()),
  evaluated: required(yesNo()),
  parentId: text(),
  parentrepoId: text(),
  addinfo: text(),
})

/**
 * A piece of work for a class. With a `parentId` it belongs to that work: a comment when `noComments` is set, a
 * response when `noResponse` is.
 */
export const ClassworkItems = kind('Classwork', {}, 'schoolID', ClassworkSchema)
export type Classwork = RecordOfKind<typeof ClassworkItems>
