export { ClassFees } from './ClassFees.tsx'
export { feeJob, stockJob, useOpening } from './jobs.ts'
export { askFees } from './questions.ts'
