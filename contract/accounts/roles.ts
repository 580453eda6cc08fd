import type { UsrRole } from './user.ts'

export interface RoleMethods {
  /** Whether the asker's school may give roles to this account: it is one of its own, or has asked for access. */
  checkIdAdd(userId: string): void
  /** Stores who the account is in the school. What the record doesn't name, the account is not. */
  'users.roleUpdate'(role: Omit<UsrRole, '_id'>): void
  /** Sets the password of one of the school's accounts; both entries have to agree. */
  resetUsrInSchool(passwords: [string, string], username: string): void
  /** Deletes one of the school's accounts. Answers what is to be told. */
  deleteUsrInSchool(username: string): string
}

export interface RolePublications {
  /** An account to which the asker's school may give roles, and its role record. */
  singleuserDataID(userId: string): void
}
