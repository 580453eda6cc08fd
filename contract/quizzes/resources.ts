import type { Doc } from '../collections.ts'
import { choice, hidden, list, type RecordOf, record, required, rich, text } from '../fields.ts'
import { attachment, webAddress } from '../homework/content.ts'
import { kind, shaped } from '../kind.ts'

export const audiences = [
  { value: 'class', label: 'Class' },
  { value: 'student', label: 'Student' },
  { value: 'staff', label: 'Staff' },
  { value: 'schoolStaff', label: 'School Staff' },
  { value: 'allSchool', label: 'All School' },
] as const

export const ResourceSchema = record({
  schoolId: required(text('', hidden)),
  rType: required(choice('For', audiences)),
  typeIdClass: list(text(), 'Choose', { choices: { pick: 'classlist' }, when: { rType: 'class' } }),
  /** Students and employees stand here with their numbers in the school. */
  typeIdStudent: list(text(), 'Choose', { choices: { pick: 'stdlist' }, when: { rType: 'student' } }),
  typeIdStaff: list(text(), 'Choose', { choices: { pick: 'teachlist' }, when: { rType: 'staff' } }),
  /** The audience whatever its kind; the school's code where nobody is chosen. */
  typeId: list(text(), '', hidden),
  descs: required(text('Short Description')),
  descl: rich('Detailed Description', 160, {
    toolbar: [
      'bold',
      'italic',
      'underline',
      'clear',
      'strike',
      'superscript',
      'subscript',
      'size',
      'colour',
      'bullets',
      'numbers',
      'align',
      'lineHeight',
    ],
  }),
  imageLink: webAddress('Image Link(.jpg file to appear on card)'),
  lurl: webAddress('Paste a Link'),
  /** What the card opens: the file, or else the link. */
  attachURL: attachment('Attachment', 'resLoad'),
})

/** A link or a file, shared with one audience. */
export type Resource = RecordOf<typeof ResourceSchema> &
  Doc & { loadedBy?: string; loadedUserId?: string; loadedUserName?: string; creationDate?: Date }
export const Resources = kind('ResGallery', {}, 'schoolId', shaped<Resource>(ResourceSchema))

/** Where the audiences that are chosen one by one keep their lists. */
export const listFields: { [R in Resource['rType']]?: 'typeIdClass' | 'typeIdStudent' | 'typeIdStaff' } = {
  class: 'typeIdClass',
  student: 'typeIdStudent',
  staff: 'typeIdStaff',
}

/** A student's or an employee's number in the school, from the id of the record. */
export const numberIn = (id: string) => id.slice(id.indexOf('-') + 1)

export const nobodyChosen = 'Choose whom the resource is for.'
