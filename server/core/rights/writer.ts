import { Accounts, RoleRecords } from '../../../contract/accounts/kinds.ts'
import type { User, UsrRole } from '../../../contract/accounts/user.ts'
import { personOf } from '../../../contract/people/contacts.ts'
import { Students } from '../../../contract/people/kinds.ts'
import type { Records } from '../records/records.ts'
import type { Asker } from './access.ts'

/** Somebody signed in, at work on records: a handler's context, or `sample.as(…)`. */
export interface Acting {
  asker: Pick<Asker, 'userId' | 'role'>
  store: Records
}

/** Whose an account is by the school's records: the employee, the student, or the contact that it belongs to, as the office calls them. */
export function ownerOf(store: Records, { contactIds }: Pick<User, 'contactIds'>, role: UsrRole | undefined) {
  const { empName, stdlist = [] } = role?.alist?.addInfo ?? {}
  if (empName) return empName
  if (role?.student) return stdlist[0]?.studentName
  const children = stdlist.flatMap(({ id }) => store.get(Students, id) ?? [])
  return children.flatMap(child => personOf({ contactIds }, child)?.name?.trim() || [])[0]
}

/** People write their own profiles, so that name signs only for those who run a school without being on its lists. */
function nameOf(user: User, role: UsrRole | undefined, store: Records) {
  const { _id, username, profile, emails } = user
  const owner = ownerOf(store, user, role)
  if (owner) return owner
  const children = role?.alist?.addInfo?.stdlist?.map(each => each.studentName).join(', ')
  if (children) return `Parent of ${children}`
  return (role && !role.parent && !role.student && profile?.userName) || username || emails?.[0]?.address || _id
}

/** The same for somebody who has written earlier; nothing when the account is gone. */
export function signatureOf(store: Records, userId: string) {
  const user = store.get(Accounts, userId)
  return user && nameOf(user, store.first(RoleRecords, { userId }), store)
}

/** Who is writing. What a client says about that is never believed. */
export function writerOf({ asker, store }: Acting) {
  const user = store.get(Accounts, asker.userId)
  if (!user) throw new Error('A visitor signs nothing.')
  const { empId, empIdf, empName = '', stdlist } = asker.role?.alist?.addInfo ?? {}
  return {
    user,
    name: nameOf(user, asker.role, store),
    picture: asker.role?.student ? stdlist?.[0]?.picture : user.profile?.picture,
    /** `id` is the number within the school, `key` the id of the employee's record. */
    employee: empId && empIdf ? { id: empId, key: empIdf, name: empName } : undefined,
  }
}

// Records that name the account

export function created(acting: Acting, at = new Date()) {
  const { user, name } = writerOf(acting)
  return { creationId: user._id, creationBy: name, creationDate: at }
}

export function modified(acting: Acting, at = new Date()) {
  const { user, name } = writerOf(acting)
  return { modiId: user._id, modiBy: name, modiDate: at }
}

// Records that have the employee's number, which not everybody has, and the account beside it.

export function createdByEmployee(acting: Acting, at = new Date()) {
  const { user, name, employee } = writerOf(acting)
  return {
    creationId: employee?.id,
    creationBy: name,
    creationUId: user._id,
    creationDate: at,
    ...modifiedByEmployee(acting, at),
  }
}

export function modifiedByEmployee(acting: Acting, at = new Date()) {
  const { user, name, employee } = writerOf(acting)
  return { modiId: employee?.id, modiBy: name, modiUId: user._id, modiDate: at }
}
