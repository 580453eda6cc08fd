export { Accounts, RoleRecords } from './user.ts'
export { OfficeRequests } from './workflow.ts'
