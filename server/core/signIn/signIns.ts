import { Accounts } from '../../../contract/accounts/kinds.ts'
import type { User } from '../../../contract/accounts/user.ts'
import { addDays, today } from '../../../contract/days.ts'
import type { Records } from '../records/records.ts'
import type { Store } from '../records/store.ts'
import { hashToken, newToken, type SignIn, servicesOf } from './passwords.ts'

/** A sign-in ends so many days after it was last used, and the history goes back so many days of use. */
const days = { signIn: 90, history: 200 }

/** People use a few devices. What goes beyond is a mistake or an attack. */
const mostSignIns = 50

/** The sign-ins of an account that still hold. */
function signInsOf(user: User | undefined) {
  const oldest = Date.now() - days.signIn * 86_400_000
  return (servicesOf(user).signIns ?? []).filter(each => each.since.getTime() > oldest)
}

export const isSignedIn = (store: Records, userId: string, hash: string | undefined) =>
  signInsOf(store.get(Accounts, userId)).some(each => each.hash === hash)

/** Whose account a device's token opens. */
export function holderOf(store: Records, token: string) {
  const hash = hashToken(token)
  const user = store.first(Accounts, { 'services.signIns.hash': hash })
  return user && isSignedIn(store, user._id, hash) ? user._id : undefined
}

export function changeSignIns(store: Records, userId: string, change: (signIns: SignIn[]) => SignIn[]) {
  const signIns = change(signInsOf(store.get(Accounts, userId))).slice(-mostSignIns)
  store.update(Accounts, userId, { set: { 'services.signIns': signIns } })
}

/** Opens an account on one more device, which gets the token. */
export function addSignIn(store: Records, userId: string, pushId: string | undefined) {
  const token = newToken()
  noteSignIn(store, userId, { hash: hashToken(token), since: new Date(), pushId })
  noteVisit(store, userId)
  return token
}

/**
 * Nobody who goes on using a sign-in is thrown out of his work. Noting it once a day is enough, and at once where the push
 * service knows the phone by another id.
 */
export async function prolongSignIn(store: Store, userId: string, hash: string | undefined, pushId?: string) {
  const isDue = (each: SignIn) =>
    each.hash === hash && (Date.now() - each.since.getTime() > 86_400_000 || (!!pushId && each.pushId !== pushId))
  const due = () => signInsOf(store.get(Accounts, userId)).find(isDue)
  if (!due()) return
  await store.change(() => {
    const before = due()
    if (before) noteSignIn(store, userId, { ...before, since: new Date(), pushId: pushId ?? before.pushId })
  })
}

function noteSignIn(store: Records, userId: string, signIn: SignIn) {
  const { hash, pushId } = signIn
  // Whoever was signed in on that phone before gets nothing there any more.
  const onThisPhone = pushId ? store.find(Accounts, { 'services.signIns.pushId': pushId }) : []
  for (const { _id } of onThisPhone)
    changeSignIns(store, _id, all => all.map(each => (each.pushId === pushId ? { ...each, pushId: undefined } : each)))
  changeSignIns(store, userId, all => [...all.filter(each => each.hash !== hash), signIn])
}

/** The phones on which an account is signed in. */
export const phonesOf = (user: User | undefined) => signInsOf(user).flatMap(each => each.pushId ?? [])

/** The days on which an account was used, the oldest first, and when it last signed in or came back on a new day. */
export const historyOf = (user: User | undefined) => servicesOf(user).history ?? { days: [], last: undefined }

/** Whether anybody has ever come with it. */
export const isUsed = (user: User | undefined) => historyOf(user).days.length > 0

/** Whether what goes to it shows anywhere: somebody is signed in with it. */
export const isLookedInto = (user: User | undefined) => signInsOf(user).length > 0

export const wasHereToday = (user: User | undefined) => historyOf(user).days.at(-1) === today()

/** Whether the person is likely to read today what can't wait. Others are still signed in on a computer that they once used. */
export const wasHereLately = (user: User | undefined) => (historyOf(user).days.at(-1) ?? '') > addDays(today(), -7)

export function noteVisit(store: Records, userId: string) {
  const used = [...new Set([...historyOf(store.get(Accounts, userId)).days, today()])].slice(-days.history)
  store.update(Accounts, userId, { set: { 'services.history': { days: used, last: new Date() } } })
}
