export { choosingOwner, knowsContacts, knowsOwner } from './users/accountTools.ts'
export { WhoAreYou } from './WhoAreYou.tsx'
