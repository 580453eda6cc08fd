export { askOwners, choosingOwner } from './users/accountTools.ts'
