/*
 * Gives lists of class members two shared pieces: a name that carries a red dot once the member
 * has left, and a button that removes a member.
 */
import { Trash2 } from 'lucide-preact'
import { hasLeft } from '../../../contract/classes/stays.ts'
import type { Asking } from '../../core/work/actions.ts'
import { ActionButton } from '../../kit/ActionButton.tsx'
import { Dot } from '../../kit/Dot.tsx'

/** Marked where the member has left. */
export const standing = (of: Parameters<typeof hasLeft>[0], said: string) =>
  hasLeft(of) ? (
    <Dot colour="red" name="Has left">
      {said}
    </Dot>
  ) : (
    said
  )

/**
 * T ties the two steps together: what `ask` yields is what `run` receives.
 */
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
