/*
 * Reports lent books with their borrowers and marks each row by its aging in days. The request is
 * made for the day three days from now, worked out at each press of the button.
 */
import { addDays, today } from '../../../contract/days.ts'
import type { AgingRow } from '../../../contract/library/books.ts'
import { state } from '../../core/person/state.ts'
import { call } from '../../core/service/connection.ts'
import { Dot } from '../../kit/Dot.tsx'
import type { Column } from '../../kit/report/report.ts'
import { bookColumns, borrowerColumns, LibraryReport } from './LibraryReport.tsx'

/**
 * The order matters, as `mark` takes the first bucket whose `from` is reached: an aging of 7
 * misses 11 and meets 6, so it is orange. Listed from low to high, everything from 1 up would be
 * yellow. An aging of 0 or less meets none, and gets a green dot without text.
 */
const buckets = [
  { from: 11, colour: 'red', text: '>10 Days' },
  { from: 6, colour: 'orange', text: '6-10 Days' },
  { from: 1, colour: 'yellow', text: '1-5 Days' },
]

function mark({ aging }: AgingRow) {
  const bucket = buckets.find(({ from }) => aging >= from)
  return (
    <Dot colour={bucket?.colour ?? 'green'} name={bucket ? 'Overdue' : 'Not overdue'}>
      {bucket?.text}
    </Dot>
  )
}

const columns: Column<AgingRow>[] = [
  ...bookColumns,
  ...borrowerColumns,
  ['Return Dt', 'returnDate', { as: 'day', width: 100 }],
  ['Aging', 'aging', { width: 130, draw: mark }],
]

export default function LibBookAgeRep() {
  const run = () => call('getlibBookListAgeRep', state.school!, addDays(today(), 3))
  return <LibraryReport title="Library Aging Report" columns={columns} runs={{ 'Run Report': run }} />
}
