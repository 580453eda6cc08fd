/*
 * Lets a super admin load a pasted list that creates user ids or sets passwords, one account to a
 * line, and adjusts an account's roles when its school changes. addUsr checks and hashes first,
 * then returns a function that runs create or reset on each line against the records. One refused
 * line makes the whole call throw, with the numbers of the lines that failed.
 */
import { isOperator } from '../../contract/access.ts'
import { Accounts } from '../../contract/accounts/kinds.ts'
import type { User } from '../../contract/accounts/user.ts'
import { Schools } from '../../contract/setup/kinds.ts'
import { inHalves } from '../core/records/inHalves.ts'
import type { Records } from '../core/records/records.ts'
import { type Handlers, Refused, superAdmin, wrong } from '../core/rights/access.ts'
import { type Publishers, records } from '../core/wire/live.ts'
import { addAccount, givePassword, hashOfNew } from './credentials.ts'
import { assignRoles, withdrawRoles } from './roleLists.ts'

/** An account that is given to another school takes no roles along. An operator has none to take, and works there now. */
export function changeSchool(store: Records, user: User) {
  const schoolId = user.profile?.schoolID
  if (schoolId && !store.get(Schools, schoolId)) throw wrong(`There is no school with the code ${schoolId}.`)
  if (schoolId && isOperator(user)) assignRoles(store, { userId: user._id, schoolId, oDate: new Date() })
  else withdrawRoles(store, user)
}

/** Does what a line asks for. */
type LineRun = (store: Records, cells: string[], hash: string) => void

const create: LineRun = (store, [username = '', email, code, userName], hash) => {
  // An empty code becomes undefined: the account is then created without a school and gets no
  // role. A code typed as "grn" is stored as "GRN".
  const schoolId = code?.toUpperCase() || undefined
  const profile = { schoolID: schoolId, userName }
  const { _id: userId } = addAccount(store, { username, emails: [email], profile }, true)
  givePassword(store, userId, hash)
  if (schoolId) assignRoles(store, { userId, schoolId, oDate: new Date(), admin: true })
}

const reset: LineRun = (store, [username = '', ...more], hash) => {
  // Empty cells are let through, so "anna,," sets a password while "anna,x" is refused, as a list
  // meant for creating would be.
  if (more.some(Boolean)) throw wrong('A line holds one user name and nothing else.')
  const user = store.first(Accounts, { username })
  if (!user) throw wrong(`There is no user ${username}.`)
  if (isOperator(user)) throw wrong('Operators set their own passwords.')
  givePassword(store, user._id, hash)
}

const runs = { C: { run: create, done: 'User ids created' }, S: { run: reset, done: 'Passwords set' } }

export const methods: Handlers = {
  addUsr: superAdmin.prepared(async (_, { type1, list = '', passset = '' }) => {
    if (!type1) throw wrong('Please choose the type.')
    const lines = list.split('\n').flatMap((text, place) => {
      const cells = text.split(/[,\t]/).map(cell => cell.trim())
      return text.trim() ? { cells, number: place + 1 } : []
    })
    if (!lines.length) throw wrong('There are no lines to load.')
    const hash = await hashOfNew(passset)
    const { run, done } = runs[type1]
    return ({ everything }) => {
      // The lines run one by one, so that all failures can be told at once, not just the first.
      const failures = lines.flatMap(line => inHalves(everything, [line], () => run(everything, line.cells, hash)))
      const problems = failures.map(({ one, error }) => {
        if (!(error instanceof Refused)) throw error
        return `Line ${one.number}: ${error.message}`
      })
      if (problems.length) throw wrong(`Nothing is changed. ${problems.slice(0, 10).join(' ')}`)
      return `${done}: ${lines.length}`
    }
  }),
}

export const publications: Publishers = {
  singleuserData: superAdmin((_, username) => [records(Accounts, { username })]),
}
