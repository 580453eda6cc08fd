import type { TeacherLeaveEntitlement } from '../../../contract/attendance/staffLeave.ts'
import { _ } from '../../core/texts/index.ts'
import { Table } from '../../kit/Table.tsx'

/** An employee's leave of one year, type by type. */
export const Entitlement = ({ of: { year, leaveDetails } }: { of: TeacherLeaveEntitlement }) => (
  <div class="wrap-normal">
    <h3 class="mb-2 font-medium">
      {_('staffLeaveRequet_5', 'Year')}: {year}
    </h3>
    <Table
      rows={leaveDetails}
      keyOf={line => line.code}
      columns={[
        [_('staffLeaveRequet_6', 'Type Of Leave'), line => `${line.code}-${line.desc}`],
        [_('staffLeaveRequet_7', 'Number Of Leaves'), line => line.numberOfLeave],
        [_('staffLeaveRequet_8', 'Adjustment'), line => line.adj],
        [_('staffLeaveRequet_9', 'Leave Taken'), line => line.taken],
      ]}
    />
  </div>
)
