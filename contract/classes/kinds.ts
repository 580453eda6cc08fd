export { Classes } from './classyear.ts'
