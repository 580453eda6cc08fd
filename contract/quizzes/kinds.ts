export { Resources } from './resources.ts'
