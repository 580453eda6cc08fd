export { askFamily, askOwners, choosingOwner } from './users/accountTools.ts'
