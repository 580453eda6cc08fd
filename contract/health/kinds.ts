export { MedicalEvents } from './events.ts'
export { CheckUps } from './records.ts'
