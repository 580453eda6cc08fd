/*
 * Records somebody's arrival at a gate through one form checked against GateSchema. What the
 * person types is joined by stamped values, goes into GateRegister, and then the side panel
 * closes. The stamp is a function, so creationDate and regDate are taken when it is called and not
 * when the page is drawn.
 */
import { DoorOpen } from 'lucide-preact'
import { today } from '../../../contract/days.ts'
import { GateSchema, type PersonKind } from '../../../contract/library/gate.ts'
import { slidePanel } from '../../core/navigation/slidePanel.ts'
import { state } from '../../core/person/state.ts'
import { GateRegister } from '../../core/service/caches.ts'
import { RecordForm } from '../../kit/form/RecordForm.tsx'
import { Card, Page } from '../../kit/Page.tsx'

const start = { allowedInside: 'Yes' } as const

export default function GateRecAdd({ onEntered }: { onEntered?: (person: PersonKind) => void }) {
  return (
    <Page title="Add a record" icon={DoorOpen}>
      <Card>
        <RecordForm
          schema={GateSchema}
          fields={['gateNo', 'person', 'studentID', 'staffID', 'desc', 'tomeet', 'contact', 'allowedInside', 'action']}
          about={[state.school]}
          start={start}
          stamp={() => ({ type: 'gate', schoolID: state.school, creationDate: new Date(), regDate: today() })}
          save={async entry => {
            // The callback waits for the insert. If that rejects, onEntered isn't called, so
            // nobody is told of an entry that failed.
            await GateRegister.insert(entry)
            onEntered?.(entry.person)
          }}
          after={() => slidePanel.closePanel()}
          submit="Insert"
          reset="Reset"
        />
      </Card>
    </Page>
  )
}
