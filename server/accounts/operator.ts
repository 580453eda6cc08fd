import { isOperator } from '../../contract/access.ts'
import { Accounts } from '../../contract/accounts/kinds.ts'
import type { User } from '../../contract/accounts/user.ts'
import { Schools } from '../../contract/setup/kinds.ts'
import type { Records } from '../core/records/records.ts'
import { type Handlers, Refused, superAdmin, wrong } from '../core/rights/access.ts'
import { type Publishers, records } from '../core/wire/live.ts'
import { addAccount, givePassword, hashOfNew } from './credentials.ts'
import { assignRoles, withdrawRoles } from './roleLists.ts'

function assertSchool(store: Records, code: string) {
  if (!store.get(Schools, code)) throw wrong(`There is no school with the code ${code}.`)
}

/** An account that is given to another school takes no roles along. An operator has none to take, and works there now. */
export function changeSchool(store: Records, user: User) {
  const schoolId = user.profile?.schoolID
  if (schoolId) assertSchool(store, schoolId)
  if (schoolId && isOperator(user)) assignRoles(store, { userId: user._id, schoolId, oDate: new Date() })
  else withdrawRoles(store, user)
}

/** Does what a line asks for. */
type LineRun = (store: Records, cells: string[], hash: string) => void

const create: LineRun = (store, [username = '', email, code, userName], hash) => {
  const schoolId = code?.toUpperCase()
  if (schoolId) assertSchool(store, schoolId)
  const { _id: userId } = addAccount(store, { username, emails: [email], profile: userName ? { userName } : {} }, true)
  givePassword(store, userId, hash)
  if (schoolId) assignRoles(store, { userId, schoolId, oDate: new Date(), admin: true })
}

const reset: LineRun = (store, [username = '', ...more], hash) => {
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
    const lines = list.split('\n').flatMap((text, place) => (text.trim() ? { text, number: place + 1 } : []))
    if (!lines.length) throw wrong('There are no lines to load.')
    const hash = await hashOfNew(passset)
    const { run, done } = runs[type1]
    return ({ everything }) => {
      const problems = lines.flatMap(({ text, number }) => {
        const cells = text.split(/[,\t]/).map(cell => cell.trim())
        try {
          run(everything, cells, hash)
          return []
        } catch (error) {
          if (error instanceof Refused) return `Line ${number}: ${error.message}`
          throw error
        }
      })
      if (problems.length) throw wrong(`Nothing is changed. ${problems.slice(0, 10).join(' ')}`)
      return `${done}: ${lines.length}`
    }
  }),
}

export const publications: Publishers = {
  singleuserData: superAdmin((_, username) => [records(Accounts, { username })]),
}
