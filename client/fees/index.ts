export { ClassFees } from './ClassFees.tsx'
export { useOpening } from './jobs.ts'
export { askFees } from './questions.ts'
