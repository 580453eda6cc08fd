import { management } from '../../../contract/access.ts'
import type { OpenOwner, Owner } from '../../../contract/accounts/ids.ts'
import { passwordProblem } from '../../../contract/accounts/user.ts'
import type { Change } from '../../../contract/change.ts'
import { type Meant, meanings } from '../../../contract/meant.ts'
import { perhapsAnother } from '../../../contract/people/contacts.ts'
import type { ContactSchema, Student } from '../../../contract/people/student.ts'
import { allowed } from '../../core/person/session.ts'
import { caches, replacedBy } from '../../core/service/caches.ts'
import { call, outlookOn } from '../../core/service/connection.ts'
import { type Action, asking } from '../../core/work/actions.ts'
import { ask } from '../../core/work/notices.ts'

export const oops = ['Oops...', 'Something went wrong! '] as const

/** All that was written under a misspelt id stays with it. */
export const renaming = (username: string): Action<string[]> => ({
  ask: async () =>
    (await ask({
      title: `Rename ${username}`,
      inputs: [{ label: 'Username', value: username }, { label: 'New email (leave empty to keep the present one)' }],
      confirm: 'Rename',
      cancel: 'Cancel',
    })) ?? undefined,
  run: ([next = '', email = '']) => call('renameUsrInSchool', username, next, email),
  done: (_, [next]) => `The user id is now ${next}.`,
  failed: oops,
})

/** Sets another person's password. */
export const resetting = (username: string): Action<string[]> => ({
  ask: asking.inSteps([
    {
      title: `Reset Password for ${username}`,
      text: 'Dont make it simple',
      type: 'password',
      refuse: passwordProblem,
    },
    {
      title: 'Re-enter Password',
      type: 'password',
      refuse: (again, [password]) => (again === password ? undefined : "Passwords don't match"),
    },
  ]),
  run: ([password = '', again = '']) => call('resetUsrInSchool', [password, again], username),
  done: ['HI...', 'Password reset!'],
  failed: oops,
})

const askingOwner = ({ username, studentName, contacts }: OpenOwner) =>
  asking.radio<string>(`Who of ${studentName}’s family uses ${username}?`, contacts, {
    missing: 'Please choose one of them.',
  })

/** Has the office say which of a child's contacts an account is. */
export const choosingOwner = (of: OpenOwner): Action<string, string> => ({
  ask: askingOwner(of),
  run: chosen => call('setOwner', of.userId, of.student, chosen),
  done: said => said,
  toast: true,
})

/**
 * Before somebody's access changes, the office says whose the user ids are that nobody knows: that person's messages end or begin with it.
 * The answers are stored with what they were asked for; without one of them there are none.
 */
export async function askOwners(open: () => Promise<OpenOwner[]>): Promise<Owner[] | undefined> {
  const owners: Owner[] = []
  for (const each of allowed(management) ? await open() : []) {
    const contact = await askingOwner(each)()
    if (!contact) return undefined
    owners.push({ userId: each.userId, student: each.student, contact })
  }
  return owners
}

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
