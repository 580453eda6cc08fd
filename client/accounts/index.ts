export { knowsOwner } from './users/accountTools.ts'
