/*
 * Draws a bare trash button for one member, where T ties what the question answers to what `run`
 * is given.
 */
import { Trash2 } from 'lucide-preact'
import type { Asking } from '../../core/work/actions.ts'
import { ActionButton } from '../../kit/ActionButton.tsx'

interface Props<T> {
  name: string
  ask: Asking<T>
  run: (answer: T) => Promise<void>
  done: string
}

export const RemoveMember = <T,>({ name, ask, run, done }: Props<T>) => (
  <ActionButton
    bare
    icon={Trash2}
    class="-my-2 text-error"
    label={`Remove ${name}`}
    ask={ask}
    run={run}
    done={['Removed!', done]}
  />
)
