export { choosingOwner, knowsContacts, knowsOwner } from './users/accountTools.ts'
