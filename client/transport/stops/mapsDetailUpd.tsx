/*
 * Edits the chosen stop, and asks for a reason before a charge that was already set is replaced.
 * The form yields a change, which is weighed against the stored stop before it is saved.
 */
import { useMemo } from 'preact/hooks'
import { applyChange, type Change } from '../../../contract/change.ts'
import { meanings } from '../../../contract/meant.ts'
import type { SchlBusStop } from '../../../contract/transport/busStops.ts'
import { outdatePickLists } from '../../core/school/pickLists.ts'
import { SchoolOther } from '../../core/service/caches.ts'
import { asking } from '../../core/work/actions.ts'
import { RecordForm } from '../../kit/form/RecordForm.tsx'
import { Card, Page } from '../../kit/Page.tsx'
import { AmongStops } from './AmongStops.tsx'
import { backToStops, stopForm, useStops } from './stop.ts'

async function save(change: Change<SchlBusStop>, stop: SchlBusStop) {
  // Compares the outcome, not the mere presence of rates in the change. From 50 to 60 asks for a
  // reason, and so does clearing the 50; from nothing to 60 doesn't.
  const isRepriced = applyChange(stop, change).rates !== stop.rates
  const replaces = isRepriced && !!stop.rates
  const why = replaces ? await asking.meant(`The charge was ${stop.rates}`, meanings.charge)() : undefined
  // Without a reason nothing is stored, and false tells the caller so.
  if (replaces && !why) return false
  await SchoolOther.update(stop._id, change, stop, why).then(outdatePickLists)
}

/** Changes the stop that was chosen in the list. */
export default function MapsDetailUpd() {
  const { chosen } = useStops()
  // Memoised so that the form gets the same record object until the chosen stop itself changes.
  const stop = useMemo(() => chosen && { ...chosen, locationS: chosen.location }, [chosen])
  return (
    <Page title="Edit Location/Bus Stop">
      <Card>
        <AmongStops>
          <RecordForm
            {...stopForm}
            record={stop}
            isShownFirst
            // The form began with coordinates in a field of its own, which the stored stop doesn't have.
            save={change => save(change, chosen!)}
            after={backToStops}
            submit="Update"
          />
        </AmongStops>
      </Card>
    </Page>
  )
}
