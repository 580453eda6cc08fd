/*
 * Loads one sheet of one class. The record in the address picks the layout, and the class in
 * context says whose rows are fetched and saved. If either is lacking, a line of text takes the
 * place of the sheet.
 */
import { classSheets, sheetOf } from '../../contract/sheets/sheets.ts'
import { state } from '../core/person/state.ts'
import { call } from '../core/service/connection.ts'
import { Page } from '../kit/Page.tsx'
import { LoadSheet } from '../kit/sheet/LoadSheet.tsx'
import { NoData } from '../kit/states.tsx'

/** The subjects, staff, students or terms of the class that the heading names. */
export default function InputsCls() {
  const { record: dtype = '', class: cls } = state
  // Names outside classSheets get no layout, even if sheetOf would know them.
  const layout = classSheets.includes(dtype) ? sheetOf(dtype) : undefined
  // The key below joins sheet and class, so a change of either starts a fresh LoadSheet and no
  // rows of one class stay on view under another.
  return (
    <Page title={`Load Data for ${layout?.title ?? ''} for Class : ${cls ?? ''}`} classMenu wide>
      {layout && cls ? (
        <LoadSheet
          key={`${dtype} ${cls}`}
          dtype={dtype}
          about={[cls]}
          of={layout}
          load={async () => (await call('returnData', { dtype, schl: state.school!, cls })).alist}
          send={(batch, press) => press('load', { ...batch, cls })}
        />
      ) : (
        <NoData>{layout ? 'Please choose a class first.' : 'There is no such kind of sheet.'}</NoData>
      )}
    </Page>
  )
}
