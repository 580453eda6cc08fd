export { PublishedMessages, WaitingMessages } from './message.ts'
export { Notices } from './notice.ts'
export { Refusals } from './refusal.ts'
export { LastTold } from './told.ts'
