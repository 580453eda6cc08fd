import { kind } from '../kind.ts'
import { ReviewSchema } from '../people/studentNotes.ts'

export const CheckUps = kind('StudentOther', { msgType: 'MedicalDiary' }, 'schoolId', ReviewSchema)
