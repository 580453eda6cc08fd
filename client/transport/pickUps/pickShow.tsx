/*
 * Brings together, for the student in context, the cards of those who may collect the child and a
 * table of past comings and goings. Each half has its own subscription and waits for it
 * separately. Changes to a person go out through one call, pickChg, and passages are taken back
 * through TakeBack. Who may add a person and who may change one are decided by two different
 * conditions.
 */
import { CarFront, Plus, ToggleLeft } from 'lucide-preact'
import { isOfKind } from '../../../contract/kind.ts'
import { Passages, type PickUpPerson } from '../../../contract/transport/pickUps.ts'
import { slidePanel } from '../../core/navigation/slidePanel.ts'
import { acting } from '../../core/person/acting.ts'
import { allowed, usrRole } from '../../core/person/session.ts'
import { state } from '../../core/person/state.ts'
import { shows } from '../../core/school/features.ts'
import { ldatet } from '../../core/school/helpers.ts'
import { StudentAbs } from '../../core/service/caches.ts'
import { call } from '../../core/service/connection.ts'
import { useSubscription } from '../../core/service/subscriptions.ts'
import { _ } from '../../core/texts/index.ts'
import { asking } from '../../core/work/actions.ts'
import { ActionButton, DeleteButton, FaceButton } from '../../kit/ActionButton.tsx'
import { Cards } from '../../kit/Cards.tsx'
import { Card } from '../../kit/Page.tsx'
import { StudentPage } from '../../kit/StudentPage.tsx'
import { Arrived } from '../../kit/states.tsx'
import { Table } from '../../kit/Table.tsx'
import { Person, personsOf } from './Person.tsx'
import { TakeBack } from './TakeBack.tsx'

/** Who may collect the student in context, and how the student has come and gone. */
export default function PickShow() {
  const asked = useSubscription('studentotherP', state.student)
  // Before a role is known both are undefined, and the button for adding stays hidden.
  const { admin, parent } = usrRole.value ?? {}
  // The button for adding goes by the role, but Changes goes by keepsList. An admin can therefore
  // add a person and yet get no buttons on the cards, namely while the list is open to parents and
  // the admin is not acting as one.
  return (
    <StudentPage title={_('pickShow_0', 'Pickup/Drop Details')} icon={CarFront}>
      <Cards of={personsOf(state.student)} asked={asked} empty="Nobody is registered to pick up this student.">
        {person => <Person of={person}>{keepsList() && <Changes of={person} />}</Person>}
      </Cards>
      {(admin || parent) && (
        <FaceButton
          class="justify-self-start"
          icon={Plus}
          label={_('pickShow_6', 'Add new Pickup person details')}
          onClick={() => slidePanel.showPanel('pickinfo')}
        />
      )}
      <History studentId={state.student} />
    </StudentPage>
  )
}

/** Parents do; the office only where the list is closed to them. */
const keepsList = () => acting.value === 'Parent' || (allowed(['admin']) && !shows('pickUps', state, 'Parent'))

function Changes({ of: { _id, studentID, pickup } }: { of: PickUpPerson }) {
  // Both buttons share this call and differ only in the action. The last argument is the status as
  // the card shows it now, not the one wanted: switching off an active person sends true. The time
  // is taken when the call is made, not when the card is drawn.
  const send = (action: 'change' | 'delete') =>
    call('pickChg', _id, state.school!, studentID, action, new Date(), {}, undefined, !!pickup.status)
  return (
    <>
      <ActionButton
        look="ghost"
        icon={ToggleLeft}
        label={_('pickShow_4', 'Change Status')}
        // Who is switched off may no longer collect the child.
        ask={asking[pickup.status ? 'toDelete' : 'sure']('Change Status', 'Yes, Change status!')}
        run={() => send('change')}
        done={['Status changed!', 'Status changed.']}
      />
      <DeleteButton
        label={_('pickShow_5', 'Delete')}
        ask={asking.toDelete('Delete', 'Yes, Delete this record!')}
        run={() => send('delete')}
        done="Deleted this record."
      />
    </>
  )
}

function History({ studentId }: { studentId: string | undefined }) {
  const asked = useSubscription('pickcsr', studentId)
  // The keys have to match the types of passages, because the table looks its label up by
  // each.type. A type without an entry here would get undefined for a label.
  const labels = {
    BusPickup: _('pickShow_10', 'Boarded bus'),
    BusDrop: _('pickShow_11', 'Deboarded bus '),
    OthPick: _('pickShow_12', 'Arrived in Class'),
    OthDrop: _('pickShow_13', 'Left Class'),
  }
  // Unlike the list in the dialogs of PickAndDrop, this one is not limited to today and has the
  // newest first. TakeBack stands in every row but draws nothing for a viewer who neither recorded
  // the passage nor belongs to the transport office.
  return (
    <Card title={_('pickShow_7', 'Pickup and Drop Information')}>
      <Arrived of={asked}>
        <Table
          rows={StudentAbs.find({ studentId }, { sort: { createdDt: -1 } }).filter(each => isOfKind(Passages, each))}
          keyOf={each => each._id}
          empty="Nothing has been recorded yet."
          columns={[
            [_('pickShow_3', 'Type'), each => labels[each.type]],
            [_('pickShow_8', 'Date'), each => ldatet(each.createdDt)],
            [
              _('pickShow_9', 'Info'),
              each => (
                <div class="flex items-center justify-between gap-2">
                  {each.info} <TakeBack of={each} />
                </div>
              ),
            ],
          ]}
        />
      </Arrived>
    </Card>
  )
}
