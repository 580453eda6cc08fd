export { FeedbackAnswers, FeedbackRounds, FeedbackStatuses, TeacherAnswers } from './feedback.ts'
export { StaffMeetings, StudentMeetings } from './oneOnOne.ts'
export { DeletedPtms, PtmAttendances, Ptms } from './ptm.ts'
