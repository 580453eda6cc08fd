import { RoleRecords } from '../../contract/accounts/kinds.ts'
import type { UsrRole } from '../../contract/accounts/user.ts'
import { type Classyear, className } from '../../contract/classes/classyear.ts'
import { Classes } from '../../contract/classes/kinds.ts'
import { approvedBy, mayApprove } from '../../contract/messages/approval.ts'
import type { Message } from '../../contract/messages/message.ts'
import { holdersOf, notify } from '../core/outgoing/notify.ts'
import type { Records } from '../core/records/records.ts'

export const isApproved = (store: Records, { school: schoolId, appr }: Pick<Message, 'school' | 'appr'>) =>
  store.find(RoleRecords, { schoolId }).some(role => mayApprove(role, { appr }))

/** Who has left a class no longer decides on what its families write. */
export function endApproval(store: Records, role: UsrRole, classesLeft: string[]) {
  const ended = classesLeft.filter(id => approvedBy(role).includes(id))
  if (!ended.length) return
  const without = (list: string[] = []) => list.filter(id => !ended.includes(id))
  const { primaryApproverOf, backupApproverOf, schoolId } = role
  const set = { primaryApproverOf: without(primaryApproverOf), backupApproverOf: without(backupApproverOf) }
  store.update(RoleRecords, role._id, { set })
  askForOthers(store, schoolId, ended)
}

/** Where nobody else approves the messages of these classes, nobody can write any. */
export function askForOthers(store: Records, schoolId: string, classIds: string[]) {
  const classes = store.find(Classes, { _id: { $in: classIds } })
  const left = classes.filter(({ _id }) => !isApproved(store, { school: schoolId, appr: _id }))
  askForApprovers(store, schoolId, left)
}

/** Approvers are named for the classes of one year. */
export function approveNewYear(store: Records, schoolId: string, year: string | undefined) {
  const approved = new Set(store.find(RoleRecords, { schoolId }).flatMap(approvedBy))
  if (![...approved].some(id => id !== schoolId)) return
  const classes = store.find(Classes, { schoolID: schoolId, year, typeOfClass: 'Main' })
  askForApprovers(
    store,
    schoolId,
    classes.filter(({ _id }) => !approved.has(_id)),
  )
}

function askForApprovers(store: Records, schoolId: string, classes: Classyear[]) {
  const names = classes.filter(({ status }) => status).map(className)
  if (!names.length) return
  const text = `No approver is named for the messages of ${names.join(', ')}. Please name somebody under “Manage UserIds”.`
  notify(store, holdersOf(store, schoolId, ['admin']), { schoolId, text })
}
