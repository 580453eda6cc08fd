export { Appraisals } from './appraisals.ts'
export { Badges, EmployeeAwards, LastResets } from './badges.ts'
export { ClassDays, StudentDays } from './entries.ts'
export { AwardNotes, ReviewNotes, ReviewYears } from './studentNotes.ts'
