export { NewDash } from './NewDash.tsx'
