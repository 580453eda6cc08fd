import { isDeepStrictEqual } from 'node:util'
import { RoleRecords } from '../../contract/accounts/kinds.ts'
import type { UsrRole } from '../../contract/accounts/user.ts'
import { type Classyear, className } from '../../contract/classes/classyear.ts'
import { Classes } from '../../contract/classes/kinds.ts'
import { approvedBy, mayApprove } from '../../contract/messages/approval.ts'
import type { Message } from '../../contract/messages/message.ts'
import { tellKeepersOfIds } from '../core/outgoing/notify.ts'
import type { Records } from '../core/records/records.ts'

export const isApproved = (store: Records, { school: schoolId, appr }: Pick<Message, 'school' | 'appr'>) =>
  store.find(RoleRecords, { schoolId }).some(role => mayApprove(role, { appr }))

/** Who has left a class no longer decides on what its families write, until she serves it again. */
export function followApproval(store: Records, role: UsrRole, served: string[], before: string[]) {
  const left = before.filter(id => !served.includes(id))
  for (const list of ['primaryApproverOf', 'backupApproverOf'] as const) {
    const [now, lapsed] = [role[list] ?? [], role.approvedUntilLeft?.[list] ?? []]
    const ended = [...lapsed.filter(id => !served.includes(id)), ...now.filter(id => left.includes(id))]
    const approves = [...new Set([...now, ...lapsed])].filter(id => !ended.includes(id))
    if (!isDeepStrictEqual(approves, now))
      store.update(RoleRecords, role._id, { set: { [list]: approves, [`approvedUntilLeft.${list}`]: ended } })
  }
  const ended = left.filter(id => approvedBy(role).includes(id))
  if (ended.length) askForOthers(store, role.schoolId, ended)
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
  tellKeepersOfIds(store, schoolId, text)
}
