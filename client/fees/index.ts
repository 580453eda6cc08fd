export { AddFeeTemplate } from './AddFeeTemplate.tsx'
export { ClassFees } from './ClassFees.tsx'
