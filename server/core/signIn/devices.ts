import type { IncomingMessage } from 'node:http'
import { Accounts } from '../../../contract/accounts/kinds.ts'
import type { Records } from '../records/records.ts'
import { hashToken, newToken, servicesOf } from './passwords.ts'

/**
 * A whole school may share a network address. So that nobody's guessing there keeps a colleague out, guesses on a device on
 * which the account has been signed in are counted by themselves. The same goes for applications, whose families have no
 * account. The device is known by a cookie that says nothing else.
 */

const cookie = /(?:^|; )device=([\w-]{43})(?:;|$)/
/** For the first connection, whose request came without one. */
const numbersGiven = new WeakMap<IncomingMessage, string>()

/** Gives a device its number with the answer that opens a connection. */
export function numberDevice(headers: Record<string, string>, request: IncomingMessage) {
  if (cookie.test(request.headers.cookie ?? '')) return
  const number = newToken()
  numbersGiven.set(request, number)
  headers['set-cookie'] = `device=${number}; Path=/live; Max-Age=31536000; HttpOnly; SameSite=Strict`
}

/** As the server keeps it, like a token. */
export function deviceOf(request: IncomingMessage): string | undefined {
  const number = numbersGiven.get(request) ?? request.headers.cookie?.match(cookie)?.[1]
  return number && hashToken(number)
}

/** By whom a guess at the account's password is counted. */
export const guesserOf = (
  { device, address }: { device?: string; address: string },
  devices: readonly string[] = [],
) => (device && devices.includes(device) ? device : address)

/** The devices together with this one; nothing when it is none, or among them already. */
export const joinedBy = (device: string | undefined, devices: readonly string[] = []) =>
  device && !devices.includes(device) ? [device, ...devices].slice(0, 10) : undefined

export function noteDevice(store: Records, userId: string, device: string | undefined) {
  const devices = joinedBy(device, servicesOf(store.get(Accounts, userId)).devices)
  if (devices) store.update(Accounts, userId, { set: { 'services.devices': devices } })
}
