/*
 * Draws a bare bin button for one member that first asks with the caller's warning and then runs
 * the caller's removal; the server call stays with the caller.
 */
import { Trash2 } from 'lucide-preact'
import { asking } from '../../core/work/actions.ts'
import { ActionButton } from '../../kit/ActionButton.tsx'

interface Props {
  name: string
  warning: string
  run: () => Promise<void>
  done: string
}

export const RemoveMember = ({ name, warning, run, done }: Props) => (
  <ActionButton
    bare
    icon={Trash2}
    class="-my-2 text-error"
    label={`Remove ${name}`}
    ask={asking.toDelete(warning, 'Yes, remove!')}
    run={run}
    done={['Removed!', done]}
  />
)
