export { FeedbackRounds, StaffMeetings, StudentMeetings } from './records.ts'
