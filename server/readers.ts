import { management, may } from '../contract/access.ts'
import type { Selector } from '../contract/query.ts'
import type { UsrRole } from '../contract/records/user.ts'
import type { Asker } from './core/access.ts'

/** The published messages that are meant for the holder of this role record. */
export function addressedTo(role: UsrRole): Selector {
  const { classlistKey = [], classtlistKey = [], stdlistKey = [], empId } = role.alist?.addInfo ?? {}
  // Fee receipts name students by their record, all others by their number in the school.
  const students = stdlistKey.flatMap(id => [id, id.slice(role.schoolId.length + 1)])
  const toMembers = (members: 'Students' | 'Teachers', classes: string[]) => ({
    stdTeachMsg: { $in: [members, null] },
    $or: [{ msgFor: 'Admin' }, { msgFor: { $in: ['Class', 'Admin1'] }, msgClass: { $in: classes } }],
  })
  const meant: Selector[] = []
  if (role.student || role.parent)
    meant.push(toMembers('Students', classlistKey), {
      msgFor: { $in: ['Student', 'Admin3'] },
      msgStudent: { $in: students },
    })
  if (role.employee || role.teacher || role.driver || role.admin)
    meant.push(toMembers('Teachers', classtlistKey), {
      msgFor: { $in: ['Teacher', 'Admin2'] },
      msgTeacher: { $in: empId ? [empId] : [] },
    })
  if (role.admin || role.seniorMgmt) meant.push({ msgFor: 'Mgmt' })
  return { school: role.schoolId, parent: null, $or: meant.length ? meant : [nothing] }
}

const nothing: Selector = { _id: { $in: [] } }

/**
 * The published messages that a person may read: those meant for the person, those the person wrote or let through, and
 * all of the school for its management and super approvers. Comments go where their message goes.
 */
export function readableBy({ userId, role, roles }: Asker): Selector {
  if (!role) return nothing
  const { schoolId: school } = role
  if (may(roles, [...management, 'superApprover'])) return { school, parent: null }
  return { school, parent: null, $or: [addressedTo(role), { creationId: userId }, { apprId: userId }] }
}
