/*
 * Shows a labelled row of buttons, one for each account, which open the panel `schlUserOneNew`
 * with that user id. Nothing appears for an undefined or empty list, or for a person without the
 * `admin` access.
 */
import { admin } from '../../contract/access.ts'
import { slidePanel } from '../core/navigation/slidePanel.ts'
import { allowed } from '../core/person/session.ts'
import { Button } from '../kit/Button.tsx'

interface Props {
  of: readonly { userId: string; username: string }[] | undefined
  label?: string
}

/** The accounts that open a record, each with the way to its roles. */
export const UserIds = ({ of = [], label = 'User ids' }: Props) =>
  of.length > 0 && allowed(admin) ? (
    <div class="flex flex-wrap items-center gap-1 text-sm">
      {label}:
      {of.map(({ userId, username }) => (
        <Button key={userId} look="ghost" onClick={() => slidePanel.showPanel('schlUserOneNew', { id: userId })}>
          {username}
        </Button>
      ))}
    </div>
  ) : null
