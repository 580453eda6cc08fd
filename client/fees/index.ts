export { AddFeeTemplate, useTotal } from './AddFeeTemplate.tsx'
export { ClassFees } from './ClassFees.tsx'
export { feeJob, stockJob, useOpening } from './jobs.ts'
export { askFees, askPrices } from './questions.ts'
