import { management } from '../../../contract/access.ts'
import type { OpenOwner, Owner } from '../../../contract/accounts/ids.ts'
import { allowed } from '../../core/person/session.ts'
import { call } from '../../core/service/connection.ts'
import { type Action, asking } from '../../core/work/actions.ts'

/** Whose a family's user id is, where nobody knows it but the office. */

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
