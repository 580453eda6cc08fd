import { isDeepStrictEqual } from 'node:util'
import { RoleRecords } from '../../contract/accounts/kinds.ts'
import type { UsrRole } from '../../contract/accounts/user.ts'
import { Classes } from '../../contract/classes/kinds.ts'
import { className } from '../../contract/classes/names.ts'
import { approvedBy, mayApprove } from '../../contract/messages/approval.ts'
import { WaitingMessages } from '../../contract/messages/kinds.ts'
import type { Message } from '../../contract/messages/message.ts'
import { titleOf } from '../../contract/messages/wording.ts'
import type { Teacher } from '../../contract/people/employee.ts'
import { isOn } from '../../contract/setup/features.ts'
import { Schools } from '../../contract/setup/kinds.ts'
import { groupBy } from '../../contract/sums.ts'
import { withOtherYear } from '../../contract/words.ts'
import { notify, tellKeepersOfIds } from '../core/outgoing/notify.ts'
import { orAlso } from '../core/outgoing/presence.ts'
import { notifyOnce } from '../core/outgoing/told.ts'
import type { Records } from '../core/records/records.ts'
import { signatureOf } from '../core/rights/writer.ts'

type Waiting = Pick<Message, 'school' | 'appr' | 'creationId'>

/** Asked by fields that few accounts have: this runs for each message that waits, in a school with thousands of accounts. */
const approversOf = (store: Records, { school: schoolId, appr }: Waiting) =>
  store
    .find(RoleRecords, {
      schoolId,
      $or: [{ superApprover: true }, { primaryApproverOf: appr }, { backupApproverOf: appr }],
    })
    .filter(role => mayApprove(role, { appr }))

export const isApproved = (store: Records, message: Waiting) => approversOf(store, message).length > 0

/** Who approves all messages is asked for those for which nobody else is there. Who approves what she writes finds it waiting for her. */
function askedFor(store: Records, message: Waiting) {
  const approvers = approversOf(store, message)
  if (approvers.some(role => role.userId === message.creationId)) return [message.creationId!]
  const named = approvers.filter(role => approvedBy(role).includes(message.appr))
  const ids = (roles: UsrRole[]) => roles.map(role => role.userId)
  return orAlso(store, ids(named), () => ids(approvers))
}

export const namesOfAsked = (store: Records, message: Waiting) =>
  askedFor(store, message).flatMap(userId => signatureOf(store, userId) ?? [])

export function tellApprovers(store: Records, message: Message) {
  const { _id: id, school: schoolId = '', creationId, creationBy } = message
  const asked = askedFor(store, message)
  notifyOnce(store, asked, {
    schoolId,
    text: `What ${asked.includes(creationId!) ? 'you have' : `${creationBy} has`} written waits for your approval: ${titleOf(message)}`,
    opens: { page: 'approval' },
    about: { cache: WaitingMessages.cache, id },
  })
}

const waitingIn = (store: Records, school: string) =>
  store.find(WaitingMessages, { school, status: { $ne: 'Rejected' } })

/** The classes whose messages somebody lets through, and the school for who lets through all. */
const decidedBy = (role: UsrRole | undefined) => [...(role?.superApprover ? [role.schoolId] : []), ...approvedBy(role)]

/** Whoever is asked now hears what waits. */
function askAnew(store: Records, schoolId: string, keys: string[]) {
  for (const message of waitingIn(store, schoolId))
    if (keys.includes(schoolId) || keys.includes(message.appr)) tellApprovers(store, message)
}

export function passOnMessages(store: Records, { _id, schoolID = '' }: Teacher) {
  for (const role of store.find(RoleRecords, { 'alist.addInfo.empIdf': _id })) askAnew(store, schoolID, decidedBy(role))
}

/** Once approval is switched off, what was written before is still for those who were to see it first. */
export function tellOfWaiting(store: Records, schoolId: string) {
  const waiting = waitingIn(store, schoolId)
  const asked = waiting.flatMap(message => askedFor(store, message))
  for (const [userId, { length }] of groupBy(asked, id => id)) {
    const text = `Messages need no approval any more. Of those written before, ${length} still wait for you: approve or refuse them.`
    notify(store, [userId], { schoolId, text, opens: { page: 'approval' } })
  }
  askForOthers(store, schoolId, [...new Set(waiting.map(message => message.appr))])
}

/** However somebody comes to approve other messages than before. */
export function followApprover(store: Records, role: UsrRole | undefined, before: UsrRole | undefined) {
  const { schoolId } = (before ?? role)!
  const [now, then] = [decidedBy(role), decidedBy(before)]
  const lost = then.filter(id => !now.includes(id))
  const changed = [...lost, ...now.filter(id => !then.includes(id))]
  if (lost.length) askForOthers(store, schoolId, lost)
  if (changed.length) askAnew(store, schoolId, changed)
}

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
}

const wantsApproval = (store: Records, schoolId: string) =>
  isOn('approvalFirst', { school: store.get(Schools, schoolId) })

/** Where nobody else approves these messages, nobody can write any, and what waits does so for ever. */
function askForOthers(store: Records, schoolId: string, keys: string[]) {
  const isNeeded = (appr: string) =>
    wantsApproval(store, schoolId) ||
    waitingIn(store, schoolId).some(each => [schoolId, each.appr].includes(appr) && !isApproved(store, each))
  const left = keys.filter(appr => !isApproved(store, { school: schoolId, appr }) && isNeeded(appr))
  const classes = store.find(Classes, { _id: { $in: left }, status: true })
  askForApprovers(store, schoolId, [
    ...(left.includes(schoolId) ? ['the whole school'] : []),
    ...classes.map(of => withOtherYear(className(of), of, store.need(Schools, schoolId).currYear)),
  ])
}

/** Approvers are named for the classes of one year. */
export function approveNewYear(store: Records, schoolId: string, year: string | undefined) {
  if (!wantsApproval(store, schoolId)) return
  const approved = new Set(store.find(RoleRecords, { schoolId }).flatMap(approvedBy))
  if (![...approved].some(id => id !== schoolId)) return
  const classes = store.find(Classes, { schoolID: schoolId, year, typeOfClass: 'Main', status: true })
  askForApprovers(
    store,
    schoolId,
    classes.flatMap(of => (approved.has(of._id) ? [] : className(of))),
  )
}

function askForApprovers(store: Records, schoolId: string, names: string[]) {
  if (!names.length) return
  const text = `No approver is named for the messages of ${names.join(', ')}. Please name somebody under “Manage UserIds”.`
  tellKeepersOfIds(store, schoolId, text)
}
