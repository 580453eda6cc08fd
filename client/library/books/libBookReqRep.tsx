/*
 * Reports who has reserved or requested which book. Both runs call the same method with another
 * type of record and share one set of columns, and the label of the run stands over the rows to
 * tell them apart.
 */
import type { WaitingRow } from '../../../contract/library/books.ts'
import { state } from '../../core/person/state.ts'
import { call } from '../../core/service/connection.ts'
import type { Column } from '../../kit/report/report.ts'
import { bookColumns, borrowerColumns, LibraryReport } from './LibraryReport.tsx'

const columns: Column<WaitingRow>[] = [
  ...bookColumns,
  ['Author', 'bookAuthor', { width: 200, wrap: true }],
  ['Publisher', 'bookPublisher', { width: 200, wrap: true }],
  ['Pub. Year', 'bookPublishYear', { width: 100, wrap: true }],
  ['ISBN', 'bookISBNCode', { wrap: true }],
  ...borrowerColumns,
  ['Created Dt', 'creationDate', { as: 'day', width: 100 }],
  ['Pick up by', 'pickupBy', { as: 'day', width: 100 }],
]

/**
 * The school is read inside the functions, so at the press of a button; read directly here, it
 * would be fixed when the module loads.
 */
const runs = {
  'Reserved Book Report': () => call('getlibBookReqRep', state.school!, 'Reserved'),
  'Requested Book Report': () => call('getlibBookReqRep', state.school!, 'Requested'),
}

export default function LibBookReqRep() {
  return (
    <LibraryReport
      title="Library Reserved/Requested Book Report"
      columns={columns}
      runs={runs}
      download="Download Shown Data"
    />
  )
}
