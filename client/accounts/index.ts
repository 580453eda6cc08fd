export { choosingOwner, knowsOwner } from './users/accountTools.ts'
