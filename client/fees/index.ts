export { AddFeeTemplate } from './AddFeeTemplate.tsx'
export { ClassFees } from './ClassFees.tsx'
export { askFees } from './FeeQuestions.tsx'
export { feeJob, stockJob, useRecalculation } from './jobs.ts'
