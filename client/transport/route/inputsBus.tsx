/*
 * Lets the office load one kind of sheet for one route, both of which come from the address
 * through the shared state. The kind picks the layout, the present rows are fetched from the
 * server, and each batch is sent back with the route's id added.
 */
import { Table2 } from 'lucide-preact'
import { routeSheets, sheetOf } from '../../../contract/sheets/sheets.ts'
import { linkTo } from '../../core/navigation/addresses.ts'
import { state } from '../../core/person/state.ts'
import { call } from '../../core/service/connection.ts'
import { Page } from '../../kit/Page.tsx'
import { LoadSheet } from '../../kit/sheet/LoadSheet.tsx'
import { NoData } from '../../kit/states.tsx'

/** The passengers, staff or stops of one route, typed or pasted. */
export default function InputsBus() {
  const { record: dtype = '', class: cls } = state
  // Doubles as the test for a known kind and as the link to the matching sheet of all routes. A
  // kind without an entry here gets no layout, even if such a sheet exists elsewhere.
  const forAllRoutes = routeSheets[dtype]
  const layout = forAllRoutes ? sheetOf(dtype) : undefined
  // The key on the sheet holds both kind and route, so a change of either starts it anew and rows
  // entered for one route can't be sent to another.
  return (
    <Page title={`Load ${layout?.title ?? ''} : ${cls ?? ''}`} icon={Table2} wide>
      {layout && forAllRoutes && cls ? (
        <>
          <p class="text-base-content/70 text-sm">
            Rows are added to the route, or change what it has.{' '}
            {'dol' in layout.columns && 'Somebody who leaves gets a DOL, so that the months before still count. '}
            To take a row off the route, mark it "D" in{' '}
            <a class="link link-primary" href={linkTo('/gpsinputdata/:id', forAllRoutes)}>
              the sheet of all routes
            </a>
            .
          </p>
          <LoadSheet
            key={`${dtype} ${cls}`}
            dtype={dtype}
            about={[cls]}
            of={layout}
            load={async () => (await call('returnDataBus', { dtype, schl: state.school!, cls })).alist}
            send={(batch, press) => press('loadBus', { ...batch, cls })}
          />
        </>
      ) : (
        <NoData>{layout ? 'Please choose a route first.' : 'There is no such kind of sheet.'}</NoData>
      )}
    </Page>
  )
}
