import { actingFor, actingIn } from '../person/acting.ts'
import { ownLists } from '../person/own.ts'
import { allowed, usrRole } from '../person/session.ts'
import type { Subject } from '../person/state.ts'
import type { Place } from './route.ts'

const only = <T>(list: readonly T[] = []) => (list.length === 1 ? list[0] : undefined)

const nothing = { class: undefined, student: undefined, employee: undefined, record: undefined, as: undefined }

/** The own children in a class that is shown to their family. */
function childrenIn(about: Partial<Subject>) {
  const role = usrRole.value
  if (!role || !about.class || actingIn(role, about, allowed) !== actingFor(role)) return []
  return (ownLists()?.classlist ?? []).filter(each => each.id === about.class).map(each => each.studentId)
}

const partsAt = (at: Place | undefined) => [at?.route?.about ?? []].flat()

/**
 * What the page of an address is about. Where the address leaves out what can be only one for this person, such as the only
 * child or the own record as an employee, it is that one.
 */
export function subjectAt(at: Place | undefined): Partial<Subject> {
  const { school: _, ...said } = at?.about ?? {}
  const subject: Partial<Subject> = { ...nothing, ...said }
  const own: Partial<Subject> = { student: only(ownLists()?.stdlistKey), employee: ownLists()?.empIdf }
  for (const part of partsAt(at)) subject[part] ??= own[part]
  return { ...subject, student: subject.student ?? only(childrenIn(subject)) }
}

/** What is still to be chosen. Two children may be in one class. */
export function lackingAt(at: Place) {
  const subject = subjectAt(at)
  return (
    partsAt(at).find(part => !subject[part]) ?? (!subject.student && childrenIn(subject).length ? 'student' : undefined)
  )
}
