import { useMemo } from 'preact/hooks'
import { SchoolOther } from '../../core/service/caches.ts'
import { RecordForm } from '../../kit/form/RecordForm.tsx'
import { Card, Page } from '../../kit/Page.tsx'
import { AmongStops } from './AmongStops.tsx'
import { backToStops, stopForm, useStops } from './stop.ts'

/** Changes the stop that was chosen in the list. */
export default function MapsDetailUpd() {
  const { chosen } = useStops()
  const stop = useMemo(() => chosen && { ...chosen, locationS: chosen.location }, [chosen])
  return (
    <Page title="Edit Location/Bus Stop">
      <Card>
        <AmongStops>
          <RecordForm
            {...stopForm}
            record={stop}
            save={(change, { _id }) => SchoolOther.update(_id, change).then(backToStops)}
            submit="Update"
          />
        </AmongStops>
      </Card>
    </Page>
  )
}
