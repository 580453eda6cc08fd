import { UserRoundSearch } from 'lucide-preact'
import type { OpenOwner } from '../../../contract/accounts/ids.ts'
import { useAnswer } from '../../core/service/answers.ts'
import { ActionButton } from '../../kit/ActionButton.tsx'
import { Card } from '../../kit/Page.tsx'
import { Table } from '../../kit/Table.tsx'
import { choosingOwner } from './accountTools.ts'

const atOnce = 20

/** The families' user ids of which nobody has said whose they are: only the office can know. */
export function OpenOwners() {
  const open = useAnswer('openOwners')
  const rows = open.value ?? []
  if (!rows.length) return null
  return (
    <Card title={`Whose user ids are these? (${rows.length})`}>
      <p class="mb-3 text-base-content/70 text-sm">
        Until you say it, whoever uses one signs as “Parent of …”. To ask the families themselves, force a new password:
        they say it with that.
      </p>
      <Table
        rows={rows.slice(0, atOnce)}
        keyOf={each => each.userId + each.student}
        columns={[
          ['Username', each => each.username],
          ['Parent of', each => each.studentName],
          ['Whose', each => <Say of={each} after={open.again} />],
        ]}
      />
      {rows.length > atOnce && <p class="mt-3 text-sm">The next ones follow when these are done.</p>}
    </Card>
  )
}

const Say = ({ of, after }: { of: OpenOwner; after: () => void }) => (
  <ActionButton label="Choose" icon={UserRoundSearch} look="soft" {...choosingOwner(of)} after={after} />
)
