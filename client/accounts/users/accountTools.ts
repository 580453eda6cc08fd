import { management } from '../../../contract/access.ts'
import type { OpenOwner, Owner } from '../../../contract/accounts/ids.ts'
import { passwordProblem } from '../../../contract/accounts/user.ts'
import { allowed } from '../../core/person/session.ts'
import { call } from '../../core/service/connection.ts'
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
