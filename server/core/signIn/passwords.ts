import { createHash, randomBytes, randomInt, scrypt, timingSafeEqual } from 'node:crypto'
import { promisify } from 'node:util'
import type { User } from '../../../contract/accounts/user.ts'
import type { Day } from '../../../contract/days.ts'
import { atOnce } from './limits.ts'

/** A link or a code, and how long it can be used. */
interface Sent {
  hash: string
  until: Date
}
type MailedLink = Sent & { email: string }

/**
 * Those that can still be used. Letters take their time, and people ask again: whichever they open first has to work.
 */
export const usable = <T extends Sent>(sent: T[] = []) => [sent].flat().filter(each => each.until >= new Date())

/** A device on which an account is open, by the hash of the token that it keeps. */
export interface SignIn {
  hash: string
  since: Date
  /** By which the push service knows the phone. */
  pushId?: string | undefined
}

/** How an account can be opened: what the server keeps to itself. Tokens stand here as their hashes. */
interface Services {
  password?: string
  /** Who has given the account this password, or the one before. */
  givenBy?: string
  /** The password that ended with the access of whoever had given it. */
  ended?: string
  signIns?: SignIn[]
  /** On which it was signed in, the latest new one first. */
  devices?: string[]
  history?: { days: Day[]; last: Date }
  reset?: MailedLink[]
  verify?: MailedLink[]
  /** Where each code went. Who that makes the person is looked up when it is handed in. */
  access?: (Sent & { schoolId: string; contact: string; isStudent: boolean })[]
}
export const servicesOf = (user: User | undefined) => (user?.services ?? {}) as Services

const scrypted = promisify(scrypt) as (password: string, salt: Buffer, length: number) => Promise<Buffer>

/** Node has four threads for this and for the disk together. With all of them hashing, nothing would be stored or served. */
const onAThread = atOnce(3)
const derive = (password: string, salt: Buffer) => onAThread(scrypt, () => scrypted(password.normalize(), salt, 32))

export async function hashPassword(password: string, salt = randomBytes(16).toString('base64url')): Promise<string> {
  return `${salt}.${(await derive(password, Buffer.from(salt, 'base64url'))).toString('base64url')}`
}

/** One hashing compares a password with all hashes that share their salt. */
export const saltOf = (stored: string | undefined) => stored?.split('.')[0]

/** Takes as long for an account that does not exist as for a wrong password. */
export async function isPassword(password: string, stored = `${'A'.repeat(22)}.${'A'.repeat(43)}`): Promise<boolean> {
  const [salt, hash] = stored.split('.').map(part => Buffer.from(part, 'base64url')) as [Buffer, Buffer]
  return timingSafeEqual(await derive(password, salt), hash)
}

/** In letters and digits that nobody takes for one another, to be copied by hand. */
export const newSecret = (length: number) => Array.from({ length }, () => signs[randomInt(signs.length)]).join('')
const signs = 'abcdefghjkmnpqrstuvwxyz23456789'

export const newToken = () => randomBytes(32).toString('base64url')

/** Tokens are kept as their hashes: whoever reads the disk can't sign in with them. */
export const hashToken = (token: string) => createHash('sha256').update(token).digest('base64url')
