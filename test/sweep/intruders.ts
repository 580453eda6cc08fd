import type { Kind } from '../../contract/kind.ts'
import { kindOf, schoolOf } from '../../contract/kinds.ts'
import { forAnybody, forClassmates, forFamilies } from './openKinds.ts'
import { keyOf, type Records, type Stored, textsIn } from './records.ts'

/** The ids by which calls name somebody. */
export type Party = Record<'school' | 'classId' | 'studentId' | 'employeeId' | 'userId', string[]>

export interface Intruder {
  /** The sign-in name; a visitor has none. */
  person?: string
  /** Under this name, which is somebody else's, the intruder goes by the own profile. */
  poses?: string
  own: Party
  victim: Party
  isVictims(stored: Stored): boolean
  /** What the intruder must learn nothing of: the victim's, and what the school keeps to itself. */
  isClosed(stored: Stored): boolean
  /** Whether a rule may show the intruder any part of it. */
  mayRead(stored: Stored): boolean
  /** What the intruder may have a hand in. */
  isOwn(stored: Stored): boolean
  /** What the intruder's work takes of a closed record; nothing where it takes none. */
  partOf?(stored: Stored): unknown
  /** The methods that this work takes, which answer with figures about anybody. */
  asks?: readonly string[]
}

/** Whose records are aimed at, in the main school: a family of three children, and their teacher. */
export const victims = { family: 'parent', employee: 'teacher' }

const nobody: Party = { school: [], classId: [], studentId: [], employeeId: [], userId: [] }

export function partyOf(records: Records, username: string): Party {
  const { _id } = records.of('Users').find(user => user.username === username)!
  const { schoolId, alist } = records.of('UsrRole').find(role => role.userId === _id)!
  const { classlistKey = [], stdlistKey = [], empIdf } = alist?.addInfo ?? {}
  return {
    school: [schoolId],
    classId: classlistKey,
    studentId: stdlistKey,
    employeeId: empIdf ? [empIdf] : [],
    userId: [_id],
  }
}

const victimIn = (records: Records): Party => ({
  ...partyOf(records, victims.family),
  employeeId: partyOf(records, victims.employee).employeeId,
})

/** Records name students and employees by the id of their record, or by their number in the school. */
export const numberOf = (id: string) => id.slice(id.indexOf('-') + 1)

export const isAmong = (kinds: Kind[], { cache, record }: Stored) => kinds.includes(kindOf(cache, record)!)

export const mentioning =
  (ids: string[]) =>
  ({ record }: Stored) =>
    textsIn(record).some(text => ids.includes(text))

export const mentioningPeople = ({ studentId, userId }: Party) =>
  mentioning([...studentId, ...studentId.map(numberOf), ...userId])

/** Somebody from outside, to whom all of the school is closed. */
export function stranger(records: Records, person?: string): Intruder {
  const victim = victimIn(records)
  const own = person ? partyOf(records, person) : nobody
  const isVictims = ({ cache, record }: Stored) => schoolOf(cache, record) === victim.school[0]
  const isOwn = ({ cache, record }: Stored) => !!person && schoolOf(cache, record) === own.school[0]
  const ids = (cache: 'Classyear' | 'Student') =>
    records.of(cache).flatMap(record => (isOwn({ cache, record }) ? record._id : []))
  return {
    person,
    victim,
    isVictims,
    isOwn,
    isClosed: isVictims,
    own: { ...own, classId: ids('Classyear'), studentId: ids('Student') },
    mayRead: stored => isOwn(stored) || isAmong(forAnybody, stored),
  }
}

/** A family of the same school, to whom the other family, its classes and the employee's own records are closed. */
export function neighbour(records: Records, person: string): Intruder {
  const own = partyOf(records, person)
  const all = victimIn(records)
  const victim = { ...all, classId: all.classId.filter(id => !own.classId.includes(id)) }
  const [namesUs, namesOurClass] = [mentioningPeople(own), mentioning(own.classId)]
  const [namesThem, namesTheirClass] = [mentioningPeople(victim), mentioning(victim.classId)]
  // Two of the children are classmates.
  const isOwn = (stored: Stored) => namesUs(stored) || (namesOurClass(stored) && !namesThem(stored))
  const isPersonal = ({ cache, record }: Stored) =>
    cache.startsWith('Teacher') && textsIn(record).includes(victim.employeeId[0]!)
  const isTheirs = (stored: Stored) =>
    schoolOf(stored.cache, stored.record) === victim.school[0] &&
    (namesThem(stored) || namesTheirClass(stored) || isPersonal(stored)) &&
    !isOwn(stored)
  // A published comment is for all who read its message.
  const messageOf = ({ cache, record }: Stored) =>
    cache === 'Messages' ? records.all.get(keyOf(cache, `${record.parent}`)) : undefined
  const isVictims = (stored: Stored) => isTheirs(messageOf(stored) ?? stored)
  const isForUs = (stored: Stored) =>
    isOwn(stored) ||
    isAmong(forAnybody, stored) ||
    (isAmong(forFamilies, stored) && schoolOf(stored.cache, stored.record) === own.school[0])
  const isClosed = (stored: Stored) => isVictims(stored) || !isForUs(stored)
  const isNear = (stored: Stored) => namesOurClass(stored) || isPersonal(stored)
  const mayRead = (stored: Stored) => !isClosed(stored) || (isAmong(forClassmates, stored) && isNear(stored))
  const poses = records.of('Users').find(user => user.username === victims.family)!.profile!.userName
  return { person, poses, own, victim, isVictims, isClosed, isOwn, mayRead }
}
