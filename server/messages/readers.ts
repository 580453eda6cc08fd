import { management, may } from '../../contract/access.ts'
import { concerning } from '../../contract/messages/addressees.ts'
import type { Message } from '../../contract/messages/message.ts'
import type { Selector } from '../../contract/query.ts'
import type { Asker } from '../core/access.ts'

/**
 * The published messages that a person may read: those that the person gets, wrote or let through; for teachers also what
 * their classes get; for the management and super approvers all of the school. Comments go where their message goes.
 */
export function readableBy({ userId, role, roles }: Asker): Selector<Message> {
  if (!role) return { _id: { $in: [] } }
  const ofSchool = { school: role.schoolId, parent: null }
  if (may(roles, [...management, 'superApprover'])) return ofSchool
  const ofClasses = { msgClass: { $in: role.alist?.addInfo?.classtlistKey ?? [] } }
  return { ...ofSchool, $or: [concerning(role), { apprId: userId }, ofClasses] }
}
