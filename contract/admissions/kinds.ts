export { Applications } from './application.ts'
