import { Table2 } from 'lucide-preact'
import { isOfSchool, type SheetName, sheetOf } from '../../contract/sheets/sheets.ts'
import { allowed } from '../core/person/session.ts'
import { state } from '../core/person/state.ts'
import { call } from '../core/service/connection.ts'
import { useOpening } from '../fees/index.ts'
import { Page } from '../kit/Page.tsx'
import { LoadSheet } from '../kit/sheet/LoadSheet.tsx'
import { NoData } from '../kit/states.tsx'

/** The prices of classes and routes hang on these. */
const priced: readonly (SheetName | undefined)[] = ['classes', 'feeTemplates', 'busStops']

/** A whole table of the school's records of one kind, typed or pasted. */
export default function Inputs() {
  const dtype = state.record ?? ''
  const open = useOpening()
  const layout = isOfSchool(dtype) ? sheetOf(dtype) : undefined
  // The address is open to the fee office for its other sheets: it is told before it has pasted its rows.
  const isClosed = layout?.name === 'feeTemplates' && !allowed(['admin'])
  return (
    <Page title={`Load Data for ${layout?.title ?? ''} for School ID : ${state.school}`} icon={Table2} wide>
      {layout && !isClosed ? (
        <>
          <p class="text-base-content/70 text-sm">
            Enter the data or copy the data from a spreadsheet (Note existing data, if it exists, will be overwritten if
            you select Update Application)
          </p>
          {layout.name === 'timetable' && (
            <p class="text-base-content/70 text-sm">
              Teachers are entered by their Employee Id, and have to be on the staff of the class. A lesson with a later
              "Valid From" takes the place of the one that the class has at that time. "NA" stands for a day without a
              lesson.
            </p>
          )}
          <LoadSheet
            key={dtype}
            dtype={dtype}
            of={layout}
            keep
            load={async () => (await call('returnData', { dtype, schl: state.school! })).alist}
            send={(batch, press) => press('load', batch)}
            after={() => priced.includes(layout.name) && void open()}
          />
        </>
      ) : (
        <NoData>{isClosed ? 'Only administrators load fee templates.' : 'There is no such kind of sheet.'}</NoData>
      )}
    </Page>
  )
}
