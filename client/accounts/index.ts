export { choosingOwner, knowsContacts, knowsOwner, renewsFamily } from './users/accountTools.ts'
