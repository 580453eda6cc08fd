/*
 * Lets books be loaded and changed in bulk in a sheet: `returnLibBook` brings the present ones for
 * the school, and `loadLibBook` takes each batch back. The dtype and the time of sending come
 * after the spread, so they win over fields of the same name in the batch.
 */
import { LibraryBig } from 'lucide-preact'
import { sheetLayouts } from '../../../contract/sheets/sheets.ts'
import { state } from '../../core/person/state.ts'
import { call } from '../../core/service/connection.ts'
import { Page } from '../../kit/Page.tsx'
import { LoadSheet } from '../../kit/sheet/LoadSheet.tsx'

export default function InputsLibBook() {
  return (
    <Page title="Load and Manage Books" icon={LibraryBig} wide>
      <p class="text-base-content/70 text-sm">
        "Insert" adds a book, or overwrites the one whose internal id the row bears. "Availability" counts for new books
        only.
      </p>
      <LoadSheet
        of={sheetLayouts.books}
        dtype="book"
        keep
        load={() => call('returnLibBook', { schl: state.school! })}
        send={(batch, press) => press('loadLibBook', { ...batch, dtype: 'book', dt: new Date() })}
      />
    </Page>
  )
}
