import { kind } from '../kind.ts'
import { ReviewSchema } from '../people/studentNotes.ts'

export const PickUpPersons = kind('StudentOther', { msgType: 'PickInfo' }, 'schoolId', ReviewSchema)
