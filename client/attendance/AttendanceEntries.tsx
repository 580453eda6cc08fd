/*
 * Renders attendance records as a table whose headings come mostly from the translated texts. The
 * caller supplies the rows, the heading of the first column and the text for an empty table.
 */
import type { AttendanceEntry } from '../../contract/attendance/calls.ts'
import { _, type TextKey } from '../core/texts/index.ts'
import { Table } from '../kit/Table.tsx'

/** Attendance taken, a line each. */
export function AttendanceEntries({
  entries,
  date,
  empty,
}: {
  entries: AttendanceEntry[]
  /**
   * The heading of the first column, whose cells show the entry's month field.
   */
  date: TextKey
  empty?: string
}) {
  // An entry with no subject, or an empty one, reads 'All Day'. The two-line headings carry a key
  // because they are elements inside an array.
  return (
    <Table
      rows={entries}
      empty={empty}
      columns={[
        [_(date), entry => <span class="whitespace-nowrap">{entry.month}</span>],
        [_('clsAbsence_10', 'Subject'), entry => entry.subject || 'All Day'],
        [_('clsAbsence_10_1', 'Class Type'), entry => entry.classType],
        [<TwoLines key="total" of={['clsAbsence_11', 'clsAbsence_12']} />, entry => entry.total],
        [<TwoLines key="absent" of={['clsAbsence_11', 'clsAbsence_13']} />, entry => entry.absence],
        [_('clsAbsence_14', 'Absentees'), entry => entry.absentees],
      ]}
    />
  )
}

export const TwoLines = ({ of: [above, below] }: { of: [TextKey, TextKey] }) => (
  <>
    {_(above)} <br />
    {_(below)}
  </>
)
