/*
 * Gives the administrator the events of a school within a chosen period, split into a table for
 * each holder. The two days at the top set the bounds for the subscription and for the cache query
 * alike, and `holderOf` then sorts the events into the tables. An edit starts in a row but is kept
 * in `edited` at the level of the page, where the dialog is drawn. The dialog follows the cached
 * event and copes with its deletion.
 */
import { useSignal } from '@preact/signals'
import { ExternalLink, Pencil, Send, Stethoscope } from 'lucide-preact'
import { addDays, addMonths, momentOn, today } from '../../../contract/days.ts'
import { type Holder, holderOf, type MedicalEvent } from '../../../contract/health/events.ts'
import { withId } from '../../../contract/words.ts'
import { type ChosenDay, useDay } from '../../core/device/clock.ts'
import { state } from '../../core/person/state.ts'
import { ldatet } from '../../core/school/helpers.ts'
import { StudentMed } from '../../core/service/caches.ts'
import { useSubscription } from '../../core/service/subscriptions.ts'
import { asking } from '../../core/work/actions.ts'
import { DeleteButton } from '../../kit/ActionButton.tsx'
import { IconButton } from '../../kit/Button.tsx'
import { DialogButton } from '../../kit/DialogButton.tsx'
import { FormDialog } from '../../kit/form/FormDialog.tsx'
import { Card, Page } from '../../kit/Page.tsx'
import { Arrived } from '../../kit/states.tsx'
import { type Column, Table } from '../../kit/Table.tsx'
import { nameOf, newestFirst } from './EventCard.tsx'
import { displayTitle, EventDisplay } from './EventDisplay.tsx'
import { formOf, SoFar } from './EventUpdate.tsx'
import { Release } from './Release.tsx'

/**
 * The order here is the order of the cards on the page. Each holder occurs once, so an event lands
 * in exactly one table; a holder left out would make its events vanish from the page.
 */
const tables: [Holder, title: string][] = [
  ['teacher', 'Created not released By Teacher'],
  ['admin', 'Need to be Released to the Parents'],
  ['nurse', 'In Nurses Queue'],
  ['doctor', 'In Doctors Queue'],
  ['parents', 'With Parents'],
]

/** All events of a period, by whose hands they are in. */
export default function InfirmAdmin() {
  // The period starts one month before today until the user picks another day.
  const first = useDay(() => addMonths(today(), -1))
  const last = useDay()
  // A correction may move the event to another table, which its dialog has to outlive.
  const edited = useSignal<MedicalEvent | undefined>(undefined)
  // One day is added to the chosen end so that events created during that day still count: with
  // the 10th as the last day, the upper bound is the moment of the 11th.
  const [from, to] = [momentOn(first.value), momentOn(addDays(last.value, 1))]
  const asked = useSubscription('infirmSchoolAdmin', state.school, from, to)
  // Repeats the school and the period of the subscription, because the `StudentMed` cache also
  // serves pages that subscribe without a period.
  const events = StudentMed.find({ schoolID: state.school, createdDt: { $gte: from, $lte: to } }, newestFirst)
  // Built within the component because the action column writes to `edited`; the other columns are
  // the same for each render and live in `facts`.
  const columns: Column<MedicalEvent>[] = [
    ...facts,
    ['Action', event => <Actions of={event} onEdit={() => (edited.value = event)} />],
  ]
  return (
    <Page title="Medical Events Manage" icon={Stethoscope} wide>
      <div class="flex flex-wrap items-center gap-x-4">
        <span class="text-base-content/70 max-sm:w-full">Data Date Range:</span>
        <Bound name="Start Date" day={first} />
        <Bound name="End Date" day={last} />
      </div>
      <Arrived of={asked}>
        {tables.map(([holder, title]) => (
          <Card key={holder} title={title}>
            <Table
              columns={columns}
              rows={events.filter(each => holderOf(each) === holder)}
              named={2}
              called={nameOf}
              keyOf={each => each._id}
              empty="None in this period."
            />
          </Card>
        ))}
      </Arrived>
      {edited.value && <InfirmUpdAdmin of={edited.value} onClose={() => (edited.value = undefined)} />}
    </Page>
  )
}

/**
 * Writes straight into the `day` it is given, so a new date reaches the subscription and the query
 * of the page without a callback.
 */
function Bound({ name, day }: { name: string; day: ChosenDay }) {
  const title = `Change ${name}`
  const change = async () => {
    // `asking.text` returns a function, hence the second pair of parentheses that runs it. If the
    // answer is null or undefined, the present day is kept.
    day.value =
      (await asking.text(title, { type: 'date', value: day.value, missing: 'You need to select a date :)' })()) ??
      day.value
  }
  return (
    <span class="flex items-center gap-1">
      {name}: <b>{day.value}</b>
      <IconButton icon={Pencil} label={title} onClick={change} />
    </span>
  )
}

/**
 * Declared below its use in `InfirmAdmin`, which works because the component reads it while
 * rendering, after the module has been evaluated.
 */
const facts: Column<MedicalEvent>[] = [
  ['Created Dt', event => ldatet(event.createdDt)],
  ['Created by', event => withId(event.creationBy, event.creationId)],
  ['Name', event => <b>{withId(event.studentName, event.studentDId)}</b>],
  ['Class', event => <i class="whitespace-nowrap">{event.classDisplay}</i>],
  ['Description', event => <span class="line-clamp-5">{event.shortDesc}</span>],
  ['Last Change Dt', event => ldatet(event.lastModiDt)],
  ['Last Change by', event => withId(event.modiBy, event.modiId)],
]

/**
 * The release button keeps its place in each row but is disabled unless the administrator holds
 * the event. The empty class then overrides the primary colour that `Release` sets. For an event
 * the administrator does hold, the spread value is `false`, which adds no props.
 */
const Actions = ({ of, onEdit }: { of: MedicalEvent; onEdit: () => void }) => (
  <div class="flex">
    <DialogButton label="View" icon={ExternalLink} bare title={displayTitle} light wide>
      {close => <EventDisplay of={of} onLeave={close} />}
    </DialogButton>
    <IconButton icon={Pencil} label="Update" onClick={onEdit} />
    <DeleteButton bare run={() => StudentMed.remove(of._id)} />
    <Release
      of={of}
      by="admin"
      label="Release to parents"
      icon={Send}
      bare
      {...(holderOf(of) !== 'admin' && { disabled: true, class: '' })}
    />
  </div>
)

/**
 * `opened` is the event as it was when the pencil was pressed. It supplies the `_id` and serves as
 * a reserve if the event is deleted meanwhile.
 */
function InfirmUpdAdmin({ of: opened, onClose }: { of: MedicalEvent; onClose: () => void }) {
  // Looked up afresh on each render, so the form works with the cached event and not with the copy
  // from the moment of opening.
  const event = StudentMed.findOne(opened._id)
  // After a deletion the opened copy keeps the dialog filled, while the missing `event` makes
  // `closed` say why nothing can be saved.
  const of = event ?? opened
  return (
    <FormDialog
      title="Medical Event Update"
      wide
      stays
      onClose={onClose}
      {...formOf({ of, by: 'admin' })}
      closed={event ? undefined : 'Somebody else has deleted this event.'}
    >
      <p class="badge badge-soft badge-primary">Role: Admin</p>
      <SoFar of={of} by="admin" />
    </FormDialog>
  )
}
