import { Accounts } from '../../../contract/accounts/kinds.ts'
import type { User } from '../../../contract/accounts/user.ts'
import { today } from '../../../contract/days.ts'
import type { Records } from '../records/records.ts'
import { servicesOf } from './passwords.ts'

/** A sign-in ends so many days after it was last used, and the history goes back so many days of use. */
const days = { signIn: 90, history: 200 }

/** The sign-ins of an account that still hold. */
export function signInsOf(user: User | undefined) {
  const oldest = Date.now() - days.signIn * 86_400_000
  return (servicesOf(user).signIns ?? []).filter(each => each.since.getTime() > oldest)
}

/** Noting it once a day is enough. */
export const isWorthProlonging = ({ since }: { since: Date }) => Date.now() - since.getTime() > 86_400_000

/** The days on which an account was used, the oldest first, and when it last signed in or came back on a new day. */
export const historyOf = (user: User | undefined) => servicesOf(user).history ?? { days: [], last: undefined }

/** Whether anybody has ever come with it. */
export const isUsed = (user: User | undefined) => historyOf(user).days.length > 0

/** Whether what goes to it shows anywhere: somebody is signed in with it. */
export const isLookedInto = (user: User | undefined) => signInsOf(user).length > 0

export const wasHereToday = (user: User | undefined) => historyOf(user).days.at(-1) === today()

export function noteVisit(store: Records, userId: string) {
  const used = [...new Set([...historyOf(store.get(Accounts, userId)).days, today()])].slice(-days.history)
  store.update(Accounts, userId, { set: { 'services.history': { days: used, last: new Date() } } })
}
