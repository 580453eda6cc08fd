import { roleProblem, type User } from '../../contract/accounts/user.ts'
import { type Context, type Handlers, only, Refused, wrong } from '../core/access.ts'
import { type Publishers, records } from '../core/live.ts'
import { assignRoles, endSignIns, hashOfNew, setPassword } from './accounts.ts'

const admin = only(['admin'])

/** The accounts that a school looks after: those of its people, and of those who have asked it for access. */
function accountBy({ store, everything }: Context, userId: string): User {
  const user = everything.get('Users', userId)
  if (!user) throw wrong('This account no longer exists.')
  const role = everything.first('UsrRole', { userId })
  if (role && !store.get('UsrRole', role._id)) throw wrong('This account belongs to another school.')
  if (!role && !store.get('Users', userId) && !store.first('WrkFlw', { creationId: userId })) throw new Refused()
  return user
}

/** One of the school's accounts, for what ends its sign-in. The operator's are nobody else's business. */
function ownAccount({ store, asker }: Context, username: string): User {
  const user = store.first('Users', { username })
  if (!user) throw wrong('There is no such user in the school.')
  if (user._id === asker.userId || user.roles?.some(each => !each.scope)) throw new Refused()
  return user
}

/** A record without roles would still belong to the school and get its messages. The account stays the school's. */
function withdrawRoles({ everything }: Context, { _id, roles = [] }: User, school: string) {
  for (const role of everything.find('UsrRole', { userId: _id })) everything.remove('UsrRole', role._id)
  everything.update('Users', _id, { set: { roles: roles.filter(each => each.scope !== school) } })
}

export const methods: Handlers = {
  checkIdAdd: admin((context, userId) => {
    accountBy(context, userId)
  }),

  'users.roleUpdate': admin((context, given) => {
    // Which record it is follows from the account.
    const { _id, ...role } = given
    const [problem] = Object.values(roleProblem(role) ?? {})
    if (problem) throw wrong(problem)
    if (!context.store.get('School', role.schoolId)) throw new Refused()
    if (role.userId === context.asker.userId)
      throw wrong('Nobody changes their own roles. Please ask another administrator.')
    const user = accountBy(context, role.userId)
    if (role.student || role.parent || role.employee) assignRoles(context.everything, { ...role, oDate: new Date() })
    else withdrawRoles(context, user, role.schoolId)
  }),

  resetUsrInSchool: admin.prepared(async (_, [password, again], username) => {
    if (password !== again) throw wrong("Passwords don't match")
    const hash = await hashOfNew(password)
    return context => {
      const user = ownAccount(context, username)
      setPassword(context.store, user._id, hash)
      endSignIns(context.store, user._id)
    }
  }),

  deleteUsrInSchool: admin((context, username) => {
    const { everything } = context
    const user = ownAccount(context, username)
    for (const role of everything.find('UsrRole', { userId: user._id })) everything.remove('UsrRole', role._id)
    everything.remove('Users', user._id)
    return `The user id ${username} is deleted.`
  }),
}

export const publications: Publishers = {
  singleuserDataID: admin((context, userId) => {
    const { _id } = accountBy(context, userId)
    return [records('Users', { _id }, { fields: ['username'], open: true }), records('UsrRole', { userId: _id })]
  }),
}
