/** By which numbers and addresses somebody can be reached. People write several in one field, and "NA" where there is none. */

const between = /[,;/|\n]|\b(?:or|and)\b/i

/**
 * A number as providers dial it, and as two ways of writing it compare: "098480 22338" and "+91 98480-22338" are
 * "9848022338", and numbers of other countries keep their "+". Nothing when it can't be one.
 */
export function asNumber(written: string | undefined): string | undefined {
  // Telephones put unseen marks of direction around a number that is copied from them.
  const bare = written?.replace(/[\s().\p{Cf}-]/gu, '').replace(/^00/, '+') ?? ''
  const [, own] = /^(?:\+?91|0)?(\d{10})$/.exec(bare) ?? []
  return own ?? (/^\+(?!91)\d{8,15}$/.test(bare) ? bare : undefined)
}

/** An address as the post takes it, in small letters. */
export function asAddress(written: string | undefined): string | undefined {
  const bare = written?.trim().toLowerCase() ?? ''
  return /^[^\s@,;<>"()]+@[^\s@,;<>"()]+\.[^\s@,;<>"().]{2,}$/.test(bare) ? bare : undefined
}

const all =
  (one: typeof asNumber) =>
  (...fields: (string | undefined)[]) => [
    ...new Set(fields.flatMap(field => field?.split(between) ?? []).flatMap(each => one(each) ?? [])),
  ]

export const numbersIn = all(asNumber)
export const addressesIn = all(asAddress)

/** What people write where there is nothing to write. */
const nothing = /^(n\.?\s*\/?\s*a\.?|nil|none|no|-+)$/i

const only = (isOne: (piece: string) => boolean) => (written: string) =>
  nothing.test(written.trim()) || written.split(between).every(piece => !piece.trim() || isOne(piece))

/** Whether a field holds nothing but numbers, or says that there is none. Within a town they may do without its code. */
export const holdsNumbers = only(piece => !!asNumber(piece) || /^\d{5,8}$/.test(piece.replace(/[\s-]/g, '')))
export const holdsAddresses = only(piece => !!asAddress(piece))

interface Reachable {
  mobileNo?: string
  mailID?: string
}

/** All numbers and addresses of some people, each once and as they compare. */
export const reachOf = (people: readonly Reachable[] = []) => [
  ...numbersIn(...people.map(each => each.mobileNo)),
  ...addressesIn(...people.map(each => each.mailID)),
]

/** What somebody has now in the place of what he or she had, in a field that may hold more than that. */
export function exchanged(field = '', was: string | undefined, now: string | undefined) {
  const piecesIn = (text = '') => text.split(between).flatMap(piece => piece.trim() || [])
  const waysIn = (text: string | undefined) => reachOf([{ mobileNo: text, mailID: text }])
  const [known, next] = [was, now].map(waysIn)
  const isGone = (piece: string) => waysIn(piece).some(way => known!.includes(way) && !next!.includes(way))
  const rest = piecesIn(field).filter(piece => !isGone(piece))
  return rest.length === piecesIn(field).length ? field : [...new Set([...rest, ...piecesIn(now)])].join(', ')
}

/** The numbers and addresses that one of some people has alone. A code that goes there shows who it is. */
export const ownWays = <T extends Reachable>(one: T, people: readonly T[]) => {
  const others = reachOf(people.filter(each => each !== one))
  return reachOf([one]).filter(each => !others.includes(each))
}

/** One field may name so many telephones: the school pays for each message to each of them. */
const mostNumbers = 5

interface Family {
  contact?: (Reachable & { _id?: string })[]
  proposals?: { contact?: Reachable[] }[]
  accessEnded?: string[]
  studentMobileNo?: string
  mailID?: string
}

/** The numbers and addresses of those of a student's contacts whose access has ended. Others may have them too. */
export const endedWays = ({ contact = [], accessEnded = [] }: Family) =>
  reachOf(contact.filter(each => accessEnded.includes(each._id!)))

const openAmong = (ways: string[], student: Family) => {
  const ended = endedWays(student)
  return ways.filter(each => !ended.includes(each))
}

export const openWays = (student: Family) => openAmong(reachOf(student.contact), student)

/** Those of the student alone. Schools enter a parent's number there too. */
export const openToStudent = (student: Family) =>
  openAmong(reachOf([{ mobileNo: student.studentMobileNo, mailID: student.mailID }]), student)

/**
 * How a family is reached: by all its mail addresses, and by the numbers of the first contact who has any and isn't reached in another
 * way. A number that the office has yet to confirm counts where it has none.
 */
export function familyReach(student: Family, isReached: (one: Reachable) => boolean = () => false) {
  const { contact = [], proposals = [] } = student
  const open = openWays(student)
  const isKnown = contact.some(each => isReached(each) || numbersIn(each.mobileNo).length)
  const numbers = isKnown
    ? contact.map(each => (isReached(each) ? [] : numbersIn(each.mobileNo).filter(number => open.includes(number))))
    : proposals.flatMap(each => each.contact ?? []).map(each => numbersIn(each.mobileNo))
  return {
    mails: open.filter(each => each.includes('@')),
    mobiles: (numbers.find(each => each.length) ?? []).slice(0, mostNumbers),
  }
}
