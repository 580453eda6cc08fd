export { AddFeeTemplate } from './AddFeeTemplate.tsx'
export { FeeSchedule } from './FeeSchedule.tsx'
