export { askOwners, choosingOwner } from './users/owners.ts'
