export { CheckUps } from './records.ts'
