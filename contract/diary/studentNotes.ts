import { kind } from '../kind.ts'
import { ReviewSchema } from '../people/studentNotes.ts'

export const AwardNotes = kind('StudentOther', { msgType: ['Reco', 'Appreciation'] }, 'schoolId', ReviewSchema)

export const ReviewNotes = kind('StudentOther', { msgType: 'Review' }, 'schoolId', ReviewSchema)

export const ReviewYears = kind('StudentOther', { msgType: 'InternalDiary' }, 'schoolId', ReviewSchema)
