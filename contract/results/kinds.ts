export { MarkSheets, ResultSheets } from './records.ts'
export { Terms } from './terms.ts'
