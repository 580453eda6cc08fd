import { isOperator } from '../../contract/access.ts'
import { Accounts } from '../../contract/accounts/kinds.ts'
import type { User } from '../../contract/accounts/user.ts'
import { Schools } from '../../contract/setup/kinds.ts'
import type { Records } from '../core/records/records.ts'
import { type Handlers, superAdmin, wrong } from '../core/rights/access.ts'
import { type Publishers, records } from '../core/wire/live.ts'
import { accountProblem, addAccount, givePassword, hashOfNew } from './credentials.ts'
import { assignRoles, withdrawRoles } from './roleLists.ts'

/** An account that is given to another school takes no roles along. An operator has none to take, and works there now. */
export function changeSchool(store: Records, user: User) {
  const schoolId = user.profile?.schoolID
  if (schoolId && !store.get(Schools, schoolId)) throw wrong(`There is no school with the code ${schoolId}.`)
  if (schoolId && isOperator(user)) assignRoles(store, { userId: user._id, schoolId, oDate: new Date() })
  else withdrawRoles(store, user)
}

/** Does what a line asks for, or answers why not. */
type LineRun = (store: Records, cells: string[], hash: string) => string | undefined

const create: LineRun = (store, [username = '', email, code, userName], password) => {
  const schoolId = code?.toUpperCase()
  if (schoolId && !store.get(Schools, schoolId)) return `There is no school with the code ${schoolId}.`
  const problem = accountProblem(store, username, [email])
  if (problem) return problem
  const profile = { resetpwd: true, ...(userName && { userName }) }
  const user = addAccount(store, { username, emails: [email], services: { password }, profile }, true)
  if (schoolId) assignRoles(store, { userId: user._id, schoolId, oDate: new Date(), admin: true })
  return undefined
}

const reset: LineRun = (store, [username = '', ...more], hash) => {
  if (more.some(Boolean)) return 'A line holds one user name and nothing else.'
  const user = store.first(Accounts, { username })
  if (!user) return `There is no user ${username}.`
  if (isOperator(user)) return 'Operators set their own passwords.'
  givePassword(store, user._id, hash)
  return undefined
}

const runs = { C: { run: create, done: 'User ids created' }, S: { run: reset, done: 'Passwords set' } }

export const methods: Handlers = {
  addUsr: superAdmin.prepared(async (_, { type1, list = '', passset = '' }) => {
    if (!type1) throw wrong('Please choose the type.')
    const lines = list.split('\n').flatMap((text, place) => (text.trim() ? { text, number: place + 1 } : []))
    if (!lines.length) throw wrong('There are no lines to load.')
    const hash = await hashOfNew(passset)
    const { run, done } = runs[type1]
    return ({ everything }) => {
      const problems = lines.flatMap(({ text, number }) => {
        const problem = run(
          everything,
          text.split(/[,\t]/).map(cell => cell.trim()),
          hash,
        )
        return problem ? `Line ${number}: ${problem}` : []
      })
      if (problems.length) throw wrong(`Nothing is changed. ${problems.slice(0, 10).join(' ')}`)
      return `${done}: ${lines.length}`
    }
  }),
}

export const publications: Publishers = {
  singleuserData: superAdmin((_, username) => [records(Accounts, { username })]),
}
