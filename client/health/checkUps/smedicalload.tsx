/*
 * Takes a sheet of check-ups and sends it in batches with the signature of the person at work.
 * `LoadSheet` gets the layout and calls `send`, which completes each batch and passes it to
 * `press` under the name `loadmedi`. The link to the list of check-ups appears just for those whom
 * `allowed` accepts for the infirmary office.
 */
import { infirmaryOffice } from '../../../contract/health/roles.ts'
import { sheetLayouts } from '../../../contract/sheets/sheets.ts'
import { signing } from '../../core/person/own.ts'
import { allowed } from '../../core/person/session.ts'
import { _ } from '../../core/texts/index.ts'
import { Page } from '../../kit/Page.tsx'
import { LoadSheet } from '../../kit/sheet/LoadSheet.tsx'

/** The check-ups of many students at once. */
export default function Smedicalload() {
  return (
    <Page
      title={_('smedicalload_1', 'Loading Medical Details')}
      classMenu
      wide
      actions={
        allowed(infirmaryOffice) && (
          <a class="btn btn-soft" href="/infirmTests">
            {_('MedicalShow_5', 'Medical Test Info')}
          </a>
        )
      }
    >
      <div class="text-base-content/70 text-sm">
        <p>(Note - existing data, if it exists, will be overwritten if you select Update Application)</p>
        <p>
          An empty "Class Id" stands for the student’s present class, an empty date for today. Other empty cells erase
          nothing. Vision is a number: 6/9 is 0.67.
        </p>
      </div>
      <LoadSheet
        of={sheetLayouts.checkUps}
        dtype="Medical"
        keep
        send={(batch, press) => {
          // The signature is fetched anew for each batch. Its four values are taken by position,
          // so their order here must match the one `signing` returns. Being written after
          // `...batch`, they win over fields of the same name in it.
          const [uUId, uId, uName, uDt] = signing()
          return press('loadmedi', { ...batch, dtype: 'Medical', uUId, uId, uName, uDt })
        }}
      />
    </Page>
  )
}
