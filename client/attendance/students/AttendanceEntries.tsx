/*
 * Draws attendance entries as a table, with the first heading and the text for an empty list left
 * to the caller.
 */
import type { AttendanceEntry } from '../../../contract/attendance/calls.ts'
import { withheld } from '../../../contract/words.ts'
import { _ } from '../../core/texts/index.ts'
import { Table, TwoLines } from '../../kit/Table.tsx'

/** Attendance taken, a line each. */
export function AttendanceEntries({
  entries,
  date,
  empty,
}: {
  entries: AttendanceEntry[]
  /**
   * A heading, not a day: it stands over the first column, whose cells show entry.month.
   */
  date: string
  empty?: string
}) {
  // An entry without a subject reads 'All Day'. With 3 absent and no names given, the last column
  // says that they are withheld; with 0 absent it stays blank.
  return (
    <Table
      rows={entries}
      empty={empty}
      columns={[
        [date, entry => <span class="whitespace-nowrap">{entry.month}</span>],
        [_('clsAbsence_10', 'Subject'), entry => entry.subject || 'All Day'],
        [_('clsAbsence_10_1', 'Class Type'), entry => entry.classType],
        [
          <TwoLines key="total" of={[_('clsAbsence_11', 'Total'), _('clsAbsence_12', 'Students')]} />,
          entry => entry.total,
        ],
        [
          <TwoLines key="absent" of={[_('clsAbsence_11', 'Total'), _('clsAbsence_13', 'Absent')]} />,
          entry => entry.absence,
        ],
        [_('clsAbsence_14', 'Absentees'), entry => entry.absentees || (entry.absence > 0 && withheld)],
      ]}
    />
  )
}
