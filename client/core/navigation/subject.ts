import { actingFor, actingIn } from '../person/acting.ts'
import { ownLists } from '../person/own.ts'
import { allowed, usrRole } from '../person/session.ts'
import type { Subject } from '../person/state.ts'
import { type Address, neededBy } from './route.ts'

const only = <T>(list: readonly T[] = []) => (list.length === 1 ? list[0] : undefined)

const nothing = { class: undefined, student: undefined, employee: undefined, record: undefined, as: undefined }

/** The own children whom a family's page can be about: those in its class. A bus is the same for all who ride on it. */
function childrenFor(about: Partial<Subject>) {
  const role = usrRole.value
  const { classlist = [], stdlistKey = [] } = ownLists() ?? {}
  if (!role || actingIn(role, about, allowed) !== actingFor(role)) return []
  if (!about.class) return stdlistKey
  const places = classlist.filter(each => each.id === about.class)
  return places.slice(0, places[0]?.type === 'BusRoute' ? 1 : undefined).map(each => each.studentId)
}

const partsAt = (at: Pick<Address, 'route'> | undefined) => (at?.route ? neededBy(at.route) : [])

/**
 * What the page of an address is about. Where the address leaves out what can be only one for this person, such as the only
 * child or the own record as an employee, it is that one.
 */
export function subjectAt(at: Pick<Address, 'about' | 'route'> | undefined): Partial<Subject> {
  const { school: _, ...named } = at?.about ?? {}
  const subject: Partial<Subject> = { ...nothing, ...named }
  const own: Partial<Subject> = { student: only(ownLists()?.stdlistKey), employee: ownLists()?.empIdf }
  for (const part of partsAt(at)) subject[part] ??= own[part]
  return { ...subject, student: subject.student ?? (subject.class && only(childrenFor(subject))) }
}

/** What is still to be chosen; `among` which of the own children, where it can be several of them. */
export function lackingAt(at: Address) {
  const subject = subjectAt(at)
  const part = partsAt(at).find(each => !subject[each])
  if (subject.student || (part && part !== 'student')) return part && { part }
  const among = part || subject.class ? childrenFor(subject) : []
  return part || among.length ? { part: 'student' as const, among } : undefined
}
