export { MarkSheets } from './records.ts'
export { ResultSheets } from './resultSheets.ts'
export { Terms } from './terms.ts'
