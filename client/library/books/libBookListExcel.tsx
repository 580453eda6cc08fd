/*
 * Lists the school's books with their full details as a report, with a single run and no choices
 * to make. The columns are its own and not the shared ones, as a row is a book and not a lending.
 * Since there is just one run, no heading stands over the rows.
 */
import type { Book } from '../../../contract/library/books.ts'
import { state } from '../../core/person/state.ts'
import { call } from '../../core/service/connection.ts'
import type { Column } from '../../kit/report/report.ts'
import { LibraryReport } from './LibraryReport.tsx'

const columns: Column<Book>[] = [
  ['ID', 'bookId', { width: 100 }],
  ['Title', 'bookTitle', { width: 200, wrap: true }],
  ['Author', 'bookAuthor', { width: 150, wrap: true }],
  ['Genre', 'bookCategory'],
  ['Sub Category', 'bookSubCategory'],
  ['ISBN Code', 'bookISBNCode'],
  ['Language', 'bookLanguage'],
  ['Publisher', 'bookPublisher', { wrap: true }],
  ['Year', 'bookPublishYear'],
  ['Buy Dt', 'bookPurchaseDate'],
  ['Status', 'bookStatus'],
  ['Price', 'bookPurchasePrice'],
  ['Availability', 'bookAvailable'],
  ['Synopsis', 'bookDescription', { width: 400, wrap: true }],
]

export default function LibBookListExcel() {
  return (
    <LibraryReport
      title="Library Report"
      columns={columns}
      runs={{ 'Run Report': () => call('getlibBookListExcel', state.school!) }}
    />
  )
}
