import { choice, hidden, list, moment, record, required, rich, text } from '../fields.ts'
import { kind, type RecordOfKind } from '../kind.ts'

const address = { like: /^(https?:\/\/|\/)/i, message: 'is not an address on the web' }

export const ResourceSchema = record({
  schoolId: required(text('', hidden)),
  rType: required(
    choice('Load For', [
      { value: 'student', label: 'Student' },
      { value: 'staff', label: 'Staff' },
      { value: 'class', label: 'Class' },
      { value: 'schoolStaff', label: 'School Staff' },
      { value: 'allSchool', label: 'All School' },
    ]),
  ),
  /** Classes by the ids of their records; students and employees by their numbers in the school. */
  typeIdClass: list(text()),
  typeIdStudent: list(text()),
  typeIdStaff: list(text()),
  /** Whichever of the three applies, or else the school's code. */
  typeId: list(text(), '', hidden),
  descs: text('Short Description'),
  descl: rich('Long Description'),
  lurl: text('', address),
  attachURL: text('', address),
  loadedBy: text('', hidden),
  loadedUserId: text('', hidden),
  loadedUserName: text('', hidden),
  creationDate: moment('', hidden),
})

/** A file or link that is shared with classes, students, employees or the whole school. */
export const Resources = kind('ResGallery', {}, 'schoolId', ResourceSchema)
export type Resource = RecordOfKind<typeof Resources>
