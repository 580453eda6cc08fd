/*
 * Loads the school's events from a sheet. The rows already there are fetched with returnData1, and
 * what is entered goes to loadevents together with the sender's signature. A sheet that has no
 * rows, or a row with an empty first cell, is refused with a message about the eventID.
 */
import { CalendarPlus } from 'lucide-preact'
import { sheetLayouts } from '../../contract/sheets/sheets.ts'
import { signature } from '../core/person/acting.ts'
import { state } from '../core/person/state.ts'
import { call } from '../core/service/connection.ts'
import { Page } from '../kit/Page.tsx'
import { LoadSheet } from '../kit/sheet/LoadSheet.tsx'

/**
 * Goes into the request for the rows, to LoadSheet and into the batch, so all three name the same
 * kind of sheet.
 */
const dtype = 'Events'

export default function EventsL() {
  return (
    <Page title={`Loading Events for School ID : ${state.school}`} icon={CalendarPlus} wide>
      <p class="text-base-content/70 text-sm">
        (Note - Managing loaded data needs to be done from Event Management Option)
      </p>
      <LoadSheet
        dtype={dtype}
        of={sheetLayouts.events}
        keep
        load={async () => (await call('returnData1', { dtype, schl: state.school! })).alist}
        refuse={rows =>
          !rows.length || rows.some(([id]) => id === '')
            ? 'eventID cannot be null or empty, it also should be unique'
            : undefined
        }
        send={(batch, press) => press('loadevents', { ...batch, type: 'eventdata', dtype, msgFrom: signature.value })}
        done="Data Loaded. Please check using Event Management Option to see if all data is loaded!"
      />
    </Page>
  )
}
