import { management } from '../../../contract/access.ts'
import type { Change } from '../../../contract/change.ts'
import { type Meant, meanings } from '../../../contract/meant.ts'
import { perhapsAnother } from '../../../contract/people/contacts.ts'
import type { ContactSchema, Student } from '../../../contract/people/student.ts'
import { allowed } from '../../core/person/session.ts'
import { caches, replacedBy } from '../../core/service/caches.ts'
import { call, outlookOn } from '../../core/service/connection.ts'
import { asking } from '../../core/work/actions.ts'

/** Who on a child's changed list is the same person as before, where a user id or an ended access hangs on it. */
async function askWhoIsWho(student: Student, contact: readonly ContactSchema[]) {
  const people: ContactSchema[] = []
  for (const { _id, ...each } of contact) {
    const replaced = perhapsAnother(student, { _id, ...each })
    const why = replaced ? await asking.meant(replaced, meanings.contact)() : 'slip'
    if (!why) return undefined
    people.push(why === 'slip' ? { _id, ...each } : each)
  }
  return people
}

/**
 * A parent's new number, or the family's new address, is that of brothers and sisters too, unless it was wrong at this child alone.
 * Whoever changes it reads where the former one stands, and says which it is. Answers what stores it all at once.
 */
export async function askFamily(
  student: Student,
  change: Change<Student>,
  saw = student,
  meant: Meant = 'change',
): Promise<(() => Promise<unknown>) | undefined> {
  const { contact, address, loc } = change.set ?? {}
  const people = contact && allowed(management) ? await askWhoIsWho(student, contact) : contact
  if (contact && !people) return undefined
  const next = people ? { ...change, set: { ...change.set, contact: people } } : change
  const sent = [student._id, next as Change, replacedBy(next as Change, saw), meant] as const
  const elsewhere = contact || address || loc ? (await outlookOn('renewFamily', ...sent)).result : []
  const text = elsewhere.join('\n')
  const why = text ? await asking.meant('The same stands elsewhere', meanings.family, { text })() : 'slip'
  if (why === 'change') return () => call('renewFamily', ...sent)
  return why && (() => caches.Student.update(student._id, next, saw, meant))
}
