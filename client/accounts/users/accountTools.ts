import { management } from '../../../contract/access.ts'
import type { OpenOwner } from '../../../contract/accounts/ids.ts'
import { passwordProblem } from '../../../contract/accounts/user.ts'
import { applyChange, type Change } from '../../../contract/change.ts'
import { meanings } from '../../../contract/meant.ts'
import { changesOf, perhapsAnother, renewed } from '../../../contract/people/contacts.ts'
import type { ContactSchema, Student } from '../../../contract/people/student.ts'
import { allowed } from '../../core/person/session.ts'
import { call, callAsSeen, outlookOn } from '../../core/service/connection.ts'
import { type Action, asking } from '../../core/work/actions.ts'
import { ask, toast } from '../../core/work/notices.ts'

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

/** Has the office say which of a child's contacts an account is. */
export const choosingOwner = ({
  userId,
  username,
  student,
  studentName,
  contacts,
}: OpenOwner): Action<string, string> => ({
  ask: asking.radio<string>(`Who of ${studentName}’s family uses ${username}?`, contacts, {
    missing: 'Please choose one of them.',
  }),
  run: chosen => call('setOwner', userId, student, chosen),
  done: said => said,
  toast: true,
})

/**
 * Before somebody's access ends the office says whose the user id is, or all those of the student: that person's messages end too.
 * One of which it doesn't know opens nothing until its owner shows it by a code. Answers whether the office goes on.
 */
export async function knowsOwner(of: string) {
  if (!allowed(management)) return true
  for (const open of await call('openOwners', of)) {
    const { ask, run } = choosingOwner(open)
    const chosen = await ask!()
    if (!chosen) return false
    toast.info(await run(chosen))
  }
  return true
}

/**
 * Before the office changes a child's contacts it says who is who on the new list, and reads which user ids go on to open the
 * child's pages though their owners are off it, and where else the former numbers stand. Answers the change that is to be stored.
 */
export async function knowsContacts(student: Student, change: Change<Student>) {
  const people: ContactSchema[] = []
  for (const { _id, ...each } of change.set?.contact ?? []) {
    const replaced = perhapsAnother(student, { _id, ...each })
    const why = replaced ? await asking.meant(replaced, meanings.contact)() : 'slip'
    if (!why) return undefined
    people.push(why === 'slip' ? { _id, ...each } : each)
  }
  const gone = student.contact?.flatMap(({ _id = '' }) => (people.some(each => each._id === _id) ? [] : _id)) ?? []
  const left =
    student.idWithAccess?.filter(({ type }) => gone.includes(type) && !student.accessEnded?.includes(type)) ?? []
  const text = `Whoever uses ${left.map(each => each.username).join(', ')} is no longer among the contacts, but goes on to see the child’s pages. If that isn’t meant, press “End access” on the student’s page first.`
  if (left.length && !(await asking.sure(text)())) return undefined
  return renewsFamily(student, { ...change, set: { ...change.set, contact: people } })
}

/**
 * A parent's new number, or the family's new address, is that of brothers and sisters too, unless it was wrong at this child alone.
 * Whoever changes it reads where the former one stands, and says which it is. Answers the change that is to be stored.
 */
export async function renewsFamily(student: Student, change: Change<Student>) {
  const { contact, address, loc } = change.set ?? {}
  if (!contact && !address && !loc) return change
  const family = { contact, address, loc }
  const now = applyChange(student, change)
  const next = allowed(management) ? renewed(now, student.contact, contact) : now
  const own = (['studentMobileNo', 'mailID'] as const).filter(field => next[field] !== now[field])
  const outlook = await outlookOn('renewFamily', student._id, family)
  const places = [...(own.length ? changesOf(now, { ...now, ...next }) : []), ...outlook.result]
  if (!places.length) return change
  const why = await asking.meant('The same stands elsewhere', meanings.family, { text: places.join('\n') })()
  if (why !== 'change') return why && change
  if (outlook.result.length) await callAsSeen(outlook, 'renewFamily', student._id, family)
  return { ...change, set: { ...change.set, ...Object.fromEntries(own.map(field => [field, next[field]])) } }
}
