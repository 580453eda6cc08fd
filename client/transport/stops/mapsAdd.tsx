/*
 * Enters a new bus stop with the form that the edit page uses too, stores it and returns to the
 * list. A check before saving demands a position.
 */
import { MapPin } from 'lucide-preact'
import { placed } from '../../../contract/transport/busStops.ts'
import { state } from '../../core/person/state.ts'
import { outdatePickLists } from '../../core/school/pickLists.ts'
import { SchoolOther } from '../../core/service/caches.ts'
import type { Values } from '../../kit/form/draft.ts'
import { RecordForm } from '../../kit/form/RecordForm.tsx'
import { Card, Page } from '../../kit/Page.tsx'
import { AmongStops } from './AmongStops.tsx'
import { backToStops, stopForm } from './stop.ts'

/**
 * The message is keyed by the field it concerns; undefined lets the form go on.
 */
function missing(entered: Values): Record<string, string> | undefined {
  return placed(entered) ? undefined : { location: 'Map Coordinates is mandatory' }
}

/** A new bus stop. */
export default function MapsAdd() {
  // Type and school are set after the entered values so that these can't replace them. The list
  // finds stops by exactly this pair, and a stop without it would not show up.
  return (
    <Page title="Add Location List/Bus Stops" icon={MapPin}>
      <Card>
        <AmongStops>
          <RecordForm
            {...stopForm}
            about={[state.school]}
            looks={{ stopName: { missing: 'Location is mandatory' } }}
            precheck={missing}
            save={stop => SchoolOther.insert({ ...stop, type: 'map', schoolID: state.school }).then(outdatePickLists)}
            after={backToStops}
            submit="Insert"
          />
        </AmongStops>
      </Card>
    </Page>
  )
}
