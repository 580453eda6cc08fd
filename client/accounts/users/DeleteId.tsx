import { Trash2 } from 'lucide-preact'
import type { Owner } from '../../../contract/accounts/ids.ts'
import { type Meant, meanings } from '../../../contract/meant.ts'
import { call } from '../../core/service/connection.ts'
import { type Action, asking } from '../../core/work/actions.ts'
import { ActionButton, type Face } from '../../kit/ActionButton.tsx'
import { askOwners } from './owners.ts'

type Props = { username: string } & Pick<Face, 'bare'> & Pick<Action, 'after'>

/** What a family has asked the office for goes on with that person’s next id, so it has to be known whose this one is. */
export const DeleteId = ({ username, ...rest }: Props) => (
  <ActionButton<[Meant, Owner[]], string>
    label="Delete"
    icon={Trash2}
    look="ghost"
    class="text-error"
    ask={async () => {
      const why = await asking.meant('Are you sure?', meanings.id, {
        text: `This will delete the userid - ${username} . You will not be able to recover this! If only its name or mail address is wrong, choose “Rename”: what was asked and written under it stays.`,
        confirm: 'Yes, delete it!',
        danger: true,
      })()
      const owners = why && (await askOwners(() => call('openOwners', username)))
      return owners && [why, owners]
    }}
    run={([why, owners]) => call('deleteUsrInSchool', username, why, owners)}
    done={said => ['Deleted!', said]}
    failed="You are not allowed to delete - "
    {...rest}
  />
)
