export { AddFeeTemplate } from './AddFeeTemplate.tsx'
export { askFees } from './askFees.tsx'
export { ClassFees } from './ClassFees.tsx'
export { feeJob, stockJob } from './jobs.ts'
