/*
 * Lists the family accounts whose owner is still open, twenty to a page, and lets the office name
 * the owner of each. The rows come from one server answer, which is asked for again after each
 * choice, so that settled accounts can drop out of the list.
 */
import { UserRoundSearch } from 'lucide-preact'
import type { OpenOwner } from '../../../contract/accounts/ids.ts'
import { useAnswer } from '../../core/service/answers.ts'
import { ActionButton } from '../../kit/ActionButton.tsx'
import { Card } from '../../kit/Page.tsx'
import { Pager, usePages } from '../../kit/Pager.tsx'
import { Table } from '../../kit/Table.tsx'
import { choosingOwner } from './owners.ts'

/** The families' user ids of which nobody knows whose they are. */
export function OpenOwners() {
  const open = useAnswer('openOwners')
  // Counts as empty until the answer is here, so the card is absent then too.
  const rows = open.value ?? []
  const shown = usePages(rows, 20)
  // Stands below the hooks, which have to run in the same order on every render.
  if (!rows.length) return null
  return (
    <Card title={`Whose user ids are these? (${rows.length})`}>
      <p class="mb-3 text-base-content/70 text-sm">
        They sign as “Parent of …”, until a code to a contact of the child shows who it is. For those who get none,
        because the number is wrong or is also somebody else’s, you can say it here. Who is none of the child’s contacts
        has to be entered there first.
      </p>
      <Table
        rows={shown.rows}
        keyOf={each => each.userId + each.student}
        columns={[
          ['Username', each => each.username],
          ['Parent of', each => each.studentName],
          ['Whose', each => <Say of={each} after={open.again} />],
        ]}
      />
      <Pager of={shown} />
    </Card>
  )
}

/**
 * The question and the call come from choosingOwner; only the refreshing is added here.
 */
const Say = ({ of, after }: { of: OpenOwner; after: () => void }) => (
  <ActionButton label="Choose" icon={UserRoundSearch} look="soft" {...choosingOwner(of)} after={after} />
)
