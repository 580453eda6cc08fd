import { Accounts, RoleRecords } from '../../../contract/accounts/kinds.ts'
import type { User, UsrRole } from '../../../contract/accounts/user.ts'
import { isSameId } from '../../../contract/ids.ts'
import { Employees, Students } from '../../../contract/people/kinds.ts'
import type { Records } from '../records/records.ts'
import type { Asker } from './access.ts'

/** Somebody signed in, at work on records: a handler's context, or `sample.as(…)`. */
export interface Acting {
  asker: Pick<Asker, 'userId' | 'role'>
  store: Records
}

/** What people call themselves: the full name of their profile, else whatever the account has. */
const ownNameOf = ({ profile, username, emails }: User) => profile?.userName || username || emails?.[0]?.address || ''

const wordsIn = (text = ''): string[] =>
  text
    .normalize('NFKC')
    .toLowerCase()
    .match(/\p{L}+/gu) ?? []

/** Whether a name tells of one who works at the school: by an employee's name, or by a post such as "Principal". */
function soundsLikeStaff(store: Records, schoolID: string, name: string) {
  const said = wordsIn(name)
  const tells = (text: string | undefined) => {
    const words = wordsIn(text)
    return words.length > 0 && words.every(word => said.includes(word))
  }
  return store
    .find(Employees, { schoolID, status: true })
    .some(each => tells(each.designation) || (wordsIn(each.teacherName).length > 1 && tells(each.teacherName)))
}

/**
 * Who the school's records say it is. People write their own profiles, so a student could sign as a parent. A parent's name
 * counts if it is one of the child's contacts. Families keep these themselves, so it mustn't be somebody's of the school.
 */
function nameOf(user: User, role: UsrRole | undefined, store: Records) {
  const { empName, stdlist = [] } = role?.alist?.addInfo ?? {}
  if (empName || !stdlist.length) return empName || ownNameOf(user)
  const children = stdlist.map(each => each.studentName).join(', ')
  if (role?.student) return children
  const contacts = stdlist.flatMap(({ id }) => store.get(Students, id)?.contact ?? [])
  const own = ownNameOf(user)
  const isKnown = contacts.some(({ name }) => isSameId(name, own)) && !soundsLikeStaff(store, role!.schoolId, own)
  // One parent mustn't sign as the other.
  const family = store.find(RoleRecords, { 'alist.addInfo.stdlistKey': { $in: stdlist.map(each => each.id) } })
  const others = family.flatMap(({ userId }) => (userId === user._id ? [] : (store.get(Accounts, userId) ?? [])))
  const isShared = others.some(other => isSameId(ownNameOf(other), own))
  return isKnown && !isShared ? own : `Parent of ${children}${isShared ? ` (${user.username})` : ''}`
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

// Records that name the employee, and the account beside it. Whoever is no employee leaves the account only.

export function createdByEmployee(acting: Acting, at = new Date()) {
  const { user, employee } = writerOf(acting)
  return {
    ...(employee && { creationId: employee.id, creationBy: employee.name }),
    creationUId: user._id,
    creationDate: at,
    ...modifiedByEmployee(acting, at),
  }
}

export function modifiedByEmployee(acting: Acting, at = new Date()) {
  const { user, employee } = writerOf(acting)
  return { ...(employee && { modiId: employee.id, modiBy: employee.name }), modiUId: user._id, modiDate: at }
}
