import { UserRoundSearch } from 'lucide-preact'
import type { OpenOwner } from '../../../contract/accounts/ids.ts'
import { useAnswer } from '../../core/service/answers.ts'
import { ActionButton } from '../../kit/ActionButton.tsx'
import { Card } from '../../kit/Page.tsx'
import { Table } from '../../kit/Table.tsx'
import { choosingOwner } from './accountTools.ts'

/** The families' user ids whose owners can't say it themselves. */
export function OpenOwners() {
  const open = useAnswer('openOwners')
  const rows = open.value ?? []
  if (!rows.length) return null
  return (
    <Card title={`Whose user ids are these? (${rows.length})`}>
      <p class="mb-3 text-base-content/70 text-sm">
        Their owners are none of the child’s contacts, or somebody else has a user id as each of these. Until you say
        who it is, they sign as “Parent of …”. All others are asked when they next come.
      </p>
      <Table
        rows={rows}
        keyOf={each => each.userId + each.student}
        columns={[
          ['Username', each => each.username],
          ['Parent of', each => each.studentName],
          ['Whose', each => <Say of={each} after={open.again} />],
        ]}
      />
    </Card>
  )
}

const Say = ({ of, after }: { of: OpenOwner; after: () => void }) => (
  <ActionButton label="Choose" icon={UserRoundSearch} look="soft" {...choosingOwner(of)} after={after} />
)
