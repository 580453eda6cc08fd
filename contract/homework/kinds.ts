export { ClassworkItems } from './classwork.ts'
