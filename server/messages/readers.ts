import { isShutOut, management, may, rolesOf, staff } from '../../contract/access.ts'
import { RoleRecords } from '../../contract/accounts/kinds.ts'
import { childrenOf, concerning, type Standing } from '../../contract/messages/addressees.ts'
import { actsAsFamily, namedOrCounted } from '../../contract/messages/audiences.ts'
import type { Message } from '../../contract/messages/message.ts'
import { Employees } from '../../contract/people/kinds.ts'
import { matcher, type Selector } from '../../contract/query.ts'
import type { Records } from '../core/records/records.ts'
import { type Asker, type Context, once, wrote } from '../core/rights/access.ts'
import { meeting } from '../core/rights/rules.ts'
import { gotEarlier, isFormerFamily, standingOf } from './past.ts'

const readsAll = ({ roles }: Asker) => may(roles, [...management, 'superApprover'])

/**
 * The published messages that a person may read: those that the person gets, wrote or let through; for teachers also what
 * their classes get; for the management and super approvers all of the school. Comments go where their message goes.
 */
export function readableBy(asker: Asker, standing?: Standing): Selector<Message> {
  const { userId, role } = asker
  if (!role) return { _id: { $in: [] } }
  const ofSchool = { school: role.schoolId, parent: null }
  if (readsAll(asker)) return ofSchool
  const ofClasses = { msgClass: { $in: role.alist?.addInfo?.classtlistKey ?? [] } }
  const letThrough = may(asker.roles, staff) ? [{ apprId: userId }] : []
  return { ...ofSchool, $or: [concerning(role, standing), ...letThrough, ofClasses] }
}

/** Tells which messages an account can read, whoever asks. */
export function readingOf(store: Records, userId: string | undefined) {
  const role = store.first(RoleRecords, { userId })
  if (!role || isShutOut(role)) return () => false
  const now = matcher(readableBy({ userId, role, roles: rolesOf(role) }, standingOf(store, role)))
  const earlier = gotEarlier(store, role)
  return (message: Message) => now(message) || earlier(message)
}

const readsNow = meeting(({ store, asker }) => readableBy(asker, asker.role && standingOf(store, asker.role)))
const hasGot = once(({ store, asker: { role } }) => role && gotEarlier(store, role))

export const mayReadMessage = (context: Context, message: Message) =>
  !message.parent && (readsNow(context, message) || !!hasGot(context)?.(message))

/** A family that has left the school answers only what is written to it by name. */
export const mayAnswer = (context: Context, message: Message) => readsNow(context, message) || !isFormerFamily(context)

// Whom else a message to chosen students went to is not for their families to know.

const knowsAddressees = (context: Context, message: Message) =>
  readsAll(context.asker) || owns(context, message) || (context.is(staff) && message.apprId === context.asker.userId)

/** The addressees of a message, as far as the asker may know them. `msgFor1` has their names in the same order. */
export function addresseesOf(context: Context, message: Message): Partial<Message> {
  const { msgFor1, msgStudent, msgStudent1 } = message
  const chosen = msgStudent ?? msgStudent1
  if (!chosen?.length) return msgFor1 ? { msgFor1 } : {}
  if (knowsAddressees(context, message)) return { msgFor1, msgStudent, msgStudent1 }
  const children = childrenOf(context.asker.role!)
  const isOwn = (id = '') => children.includes(id)
  return {
    msgFor1: msgFor1?.filter((_, index) => isOwn(chosen[index])),
    msgStudent: msgStudent?.filter(isOwn),
    msgStudent1: msgStudent1?.filter(isOwn),
  }
}

/** Where a filter may look for these students: among all addressees that the asker knows, and the own children. */
export function filterable({ asker }: Context, students: string[] = []): Selector<Message> {
  if (readsAll(asker)) return {}
  const own = asker.role ? childrenOf(asker.role).filter(id => students.includes(id)) : []
  return { $or: [{ creationId: asker.userId }, { apprId: asker.userId }, { msgStudent: { $in: own } }] }
}

/** Under a message to chosen students, a family finds its own comments and the school's. */
export function mayReadComment(context: Context, { creationId: userId }: Message, message: Message) {
  if (!message.msgStudent?.length || knowsAddressees(context, message) || userId === message.creationId) return true
  const writer = context.store.first(RoleRecords, { userId })
  if (!writer) return false
  const theirs = childrenOf(writer).filter(id => message.msgStudent!.includes(id))
  return theirs.length
    ? childrenOf(context.asker.role!).some(id => theirs.includes(id))
    : !!writer.employee || !!writer.admin
}

/** Comments go where their message goes; but of one to chosen students, no family reads what another says. */
export function readersOfComment(store: Records, message: Message, isOfFamily: boolean) {
  const { school, msgSchool, msgClass, msgStudent, msgTeacher = [], msgFor1 = [], stdTeachMsg = [] } = message
  if (msgSchool || msgClass?.length) {
    const who = [
      stdTeachMsg.includes('Students') && 'families',
      (msgClass || stdTeachMsg.includes('Teachers')) && 'teachers',
    ]
    return `all ${who.filter(Boolean).join(' and ')} of ${msgSchool ? 'the school' : namedOrCounted(msgFor1, 'classes')}`
  }
  if (!msgStudent?.length) {
    const isHere = (teacher: string) => store.get(Employees, `${school}-${teacher}`)?.status
    const teachers = msgFor1.filter((_, index) => isHere(msgTeacher[index] ?? ''))
    const role = store.first(RoleRecords, { userId: message.creationId })
    const writer = role && rolesOf(role).length > 0 && message.creationBy
    const named = [writer, namedOrCounted(teachers, 'employees')].filter(Boolean).join(', ')
    return [named, 'the school’s management'].filter(Boolean).join(' and ')
  }
  if (isOfFamily || msgStudent.length === 1) return 'the school, this child and its parents'
  return `the school and the families of all ${msgStudent.length} students`
}

export const isOfStaff = ({ msgRole, msgFrom }: Message) =>
  msgRole ? !actsAsFamily(msgRole) : !!msgFrom?.startsWith('staff ')

/** What somebody wrote for the school stays the school's when the employment ends, though the account may stay a parent's. */
export const owns = (context: Context, message: Message) =>
  wrote(context, message) && (context.is(staff) || !isOfStaff(message))
