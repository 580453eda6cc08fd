export { classMenu } from './menuGroup.tsx'
