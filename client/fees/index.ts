export { AddFeeTemplate } from './AddFeeTemplate.tsx'
