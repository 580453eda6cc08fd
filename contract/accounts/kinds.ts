export { Accounts, ListedUsers, RoleRecords } from './user.ts'
export { OfficeRequests } from './workflow.ts'
