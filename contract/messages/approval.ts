import { management, may, rolesOf } from '../access.ts'
import type { UsrRole } from '../accounts/user.ts'
import type { Message } from './message.ts'

/** The classes whose messages somebody lets through, and the school by its code. */
export const approvedBy = (role: Partial<UsrRole> = {}) => [
  ...(role.primaryApprover ? (role.primaryApproverOf ?? []) : []),
  ...(role.backupApprover ? (role.backupApproverOf ?? []) : []),
]

export const mayApprove = (role: UsrRole | undefined, { appr }: Pick<Message, 'appr'>) =>
  !!role?.superApprover || approvedBy(role).includes(appr)

/** Whether somebody may take down what others have published: who lets it through, and the management. */
export const mayTakeDown = (role: UsrRole | undefined, message: Message) =>
  mayApprove(role, message) || (!!role && may(rolesOf(role), management))
