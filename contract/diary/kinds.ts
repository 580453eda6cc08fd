export { Badges, EmployeeAwards } from './badges.ts'
export { AwardNotes, ReviewNotes, ReviewYears } from './studentNotes.ts'
