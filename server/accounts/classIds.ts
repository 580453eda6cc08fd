/*
 * Lists the ids of a class’s families and makes new ones, singly or for all students who lack one.
 * `keepsIdsOf` decides about each student, in the lists as in the making. Hashing is slow, so both
 * makers first prepare the hashes and then return a function that asks for the rights and writes.
 * Both write through `addFamilyId`.
 */
import { management, teaching } from '../../contract/access.ts'
import { type ClassIds, familyUsername, type Holder, type LoginId } from '../../contract/accounts/ids.ts'
import { RoleRecords } from '../../contract/accounts/kinds.ts'
import type { Classyear } from '../../contract/classes/classyear.ts'
import { presentIn } from '../../contract/classes/stays.ts'
import { Students } from '../../contract/people/kinds.ts'
import { studentCalled } from '../../contract/people/names.ts'
import type { Student } from '../../contract/people/student.ts'
import { markupOf, paragraph, table, unbroken } from '../core/outgoing/markup.ts'
import type { Records } from '../core/records/records.ts'
import { type Context, type Handlers, only, Refused, sharedClassesOf } from '../core/rights/access.ts'
import { assertOn, finds } from '../core/rights/features.ts'
import { signatureOf } from '../core/rights/writer.ts'
import { atOnce } from '../core/signIn/limits.ts'
import { hashPassword, newSecret } from '../core/signIn/passwords.ts'
import { admit } from './access.ts'
import { addAccount, givePassword, hashOfNew, holderOfName } from './credentials.ts'
import { familiesOf, isStudents, lastSignIn, type Member, membersOf } from './members.ts'
import { sayOwner } from './openOwners.ts'
import { hasEnded } from './owners.ts'

/** The user ids of a class's families. Administrators look after them, and the class's teachers where the school allows it. */

const keepers = only(teaching)

/**
 * An unknown student, or a school without this feature, gives false to administrators too. After
 * that they pass for any student, while a teacher needs a class in common.
 */
export function keepsIdsOf(context: Context, studentId: string) {
  const student = context.store.get(Students, studentId)
  if (!student || !finds(context, 'familyIds')) return false
  // Where somebody has lost the access, a password could get back into those hands.
  return context.is(management) || (!hasEnded(student) && sharedClassesOf(context, studentId).length > 0)
}

function keptClass(context: Context, classId: string) {
  assertOn(context, 'familyIds')
  return context.classOf(classId, 'staff')
}

const loginIdOf = (store: Records, member: Member): LoginId => ({
  userid: member.user._id,
  username: member.user.username ?? '',
  email: member.user.emails?.[0]?.address ?? '',
  name: signatureOf(store, member.user._id) ?? '',
  lastlogin: lastSignIn(member),
  student: isStudents(member),
})

/**
 * The families are gathered once for the whole school and then looked up by student. Who has no id
 * keeps an entry with an empty list: `lacking` finds students by these entries.
 */
function idsOf(context: Context, aClass: Classyear): ClassIds {
  const familyOf = familiesOf(membersOf(context.store, context.school()._id))
  const kept = presentIn(aClass).filter(each => keepsIdsOf(context, each._id!))
  return Object.fromEntries(kept.map(({ _id }) => [_id, familyOf(_id).map(each => loginIdOf(context.store, each))]))
}

/**
 * One id of the wanted kind is enough. A student with only a mother’s id lacks one for “Student”,
 * but none for a parent, even if the father has no id.
 */
const lacking = (context: Context, aClass: Classyear, holder: Holder) =>
  Object.entries(idsOf(context, aClass))
    .filter(([, ids]) => !ids.some(id => id.student === (holder === 'Student')))
    .flatMap(([studentId]) => context.store.get(Students, studentId) ?? [])

/** What makes an account a student's own, or a parent's. */
export const familyRole = ({ studentID }: Student, holder: Holder) =>
  holder === 'Student' ? { student: true, studentId: studentID } : { parent: true, parentOf: [studentID] }

/**
 * Takes the hash alone. The caller keeps the password itself, for its answer.
 */
interface NewId {
  username: string
  hash: string
  email?: string
  /** The contact whose it is. Otherwise a code shows it, once the id is used. */
  owner?: string | undefined
}

/**
 * The order matters: password, owner and role all need the `_id` of the new account, and the role
 * that is read back for the answer exists only after `admit`.
 */
function addFamilyId(context: Context, student: Student, holder: Holder, { username, hash, email, owner }: NewId) {
  const { everything: store, asker, is } = context
  const user = addAccount(store, { username, emails: [email] }, is(['admin']))
  givePassword(store, user._id, hash, asker.userId)
  if (owner) sayOwner(context, user._id, student, owner)
  admit(store, { ...familyRole(student, holder), userId: user._id, schoolId: student.schoolID })
  return loginIdOf(store, { user, role: store.first(RoleRecords, { userId: user._id })! })
}

/** Hashing shares its few threads with everybody's sign-ins and with the disk. */
const twoAtOnce = atOnce(2)
const newPassword = () =>
  twoAtOnce(newPassword, async () => {
    // Both are handed on, because the password can’t be got back from its hash and the office’s
    // list has to show it.
    const password = newSecret(10)
    return { password, hash: await hashPassword(password) }
  })

export const methods: Handlers = {
  getclsuserlist: keepers((context, classId) => idsOf(context, keptClass(context, classId))),

  addUsrCls: keepers.prepared(async (_, username, email, pass, studentId, _number, holder, _school, owner) => {
    // A password that won’t do is refused here, before there is an account.
    const hash = await hashOfNew(pass)
    return context => {
      // Asked in the step that writes, so that a right lost during the hashing no longer counts.
      if (!keepsIdsOf(context, studentId)) throw new Refused()
      const student = context.store.need(Students, studentId)
      const id = { username: username.trim(), hash, email: email.trim(), owner }
      return { ...addFamilyId(context, student, holder, id), pass }
    }
  }),

  addIdsForCls: keepers.prepared(async (before, classId, _school, holder) => {
    const passwords = await Promise.all(lacking(before, keptClass(before, classId), holder).map(newPassword))
    return context => {
      const aClass = keptClass(context, classId)
      // Asked anew: somebody else may have made some meanwhile.
      const all = lacking(context, aClass, holder).slice(0, passwords.length)
      const barred = all.filter(each => each.accessEnded?.length)
      const open = all.filter(each => !barred.includes(each))
      // `open` is no longer than `passwords`, so each place has one. If five lacked an id at
      // first, one has got his meanwhile and one is barred, three are made and two passwords go
      // unused. A sixth who has come since waits for the next call.
      const made = open.map((student, place) => {
        const { password, hash } = passwords[place]!
        // Anybody may have signed up under the name that would be the family's.
        const free = familyUsername(student._id, holder, name => !!holderOfName(context.everything, name))
        // Students are taken one after the other, so the search for a free name already sees the
        // accounts made earlier in this round.
        const { username } = addFamilyId(context, student, holder, { username: free, hash })
        return { student, username, password }
      })
      const list = table(
        made,
        [
          ['Student', each => studentCalled(each.student)],
          ['Username', each => unbroken(each.username)],
          ['Password', each => each.password],
        ],
        'Nobody in this class lacks such an id. None was created.',
      )
      const leftOut = `The school has ended an access to these students before, so the office makes their ids, one by one: ${barred.map(studentCalled).join(', ')}`
      // The ids are gathered again here, so that the new ones are among them.
      return { res: idsOf(context, aClass), msg: markupOf(list, barred.length > 0 && paragraph(leftOut)) }
    }
  }),
}
