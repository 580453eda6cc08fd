export { Appraisals } from './appraisals.ts'
export { Badges, EmployeeAwards } from './badges.ts'
export { ClassDays, StudentDays } from './entries.ts'
export { AwardNotes, ReviewNotes, ReviewYears } from './studentNotes.ts'
