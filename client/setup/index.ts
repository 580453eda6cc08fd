export { classListJob, notificationJob } from './jobs.ts'
export { NewDash } from './NewDash.tsx'
