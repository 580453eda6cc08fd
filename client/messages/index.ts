export { Hello } from './Hello.tsx'
