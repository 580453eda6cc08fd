import { Trash2 } from 'lucide-preact'
import type { Owner } from '../../../contract/accounts/ids.ts'
import { type Meant, meanings } from '../../../contract/meant.ts'
import { allowed } from '../../core/person/session.ts'
import { call } from '../../core/service/connection.ts'
import { type Action, asking } from '../../core/work/actions.ts'
import { ActionButton, type Face } from '../../kit/ActionButton.tsx'
import { askOwners } from './owners.ts'

export type Deletion = [username: string, why: Meant, owners: Owner[]]

/**
 * What there is to know before user ids are deleted: whether their owners' access ends, and whose they are. What a family has asked the
 * office for goes on with that person’s next id.
 */
export async function askToDelete(usernames: readonly string[], text: string): Promise<Deletion[] | undefined> {
  const question = { text, confirm: 'Yes, delete it!', danger: true }
  // Only administrators delete the ids of employees, who may have others.
  const change = allowed(['admin']) ? await call('whatEnds', [...usernames]) : meanings.id.change
  const why = await asking.meant('Are you sure?', { ...meanings.id, change }, question)()
  if (!why) return undefined
  const deletions: Deletion[] = []
  for (const username of usernames) {
    const owners = await askOwners(() => call('openOwners', username))
    if (!owners) return undefined
    deletions.push([username, why, owners])
  }
  return deletions
}

type Props = { username: string } & Pick<Face, 'bare'> & Pick<Action, 'after'>

export const DeleteId = ({ username, ...rest }: Props) => (
  <ActionButton<Deletion[], string>
    label="Delete"
    icon={Trash2}
    look="ghost"
    class="text-error"
    ask={() =>
      askToDelete(
        [username],
        `This will delete the userid - ${username} . You will not be able to recover this! If only its name or mail address is wrong, choose “Rename”: what was asked and written under it stays.`,
      )
    }
    run={([deletion]) => call('deleteUsrInSchool', ...deletion!)}
    done={said => ['Deleted!', said]}
    failed="You are not allowed to delete - "
    {...rest}
  />
)
