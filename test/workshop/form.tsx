/*
 * Tries the record form in three tabs: a new record with nearly every kind of field, a stored
 * class with chosen fields, and the long form of a school. All three are given the same `save`,
 * which sends nothing to a server but lists what it received below the tabs, so the exact value a
 * form hands over can be read there.
 */
import { useSignal } from '@preact/signals'
import { school } from '../../client/core/person/session.ts'
import { fromPickLists } from '../../client/core/school/pickLists.ts'
import { Classyear } from '../../client/core/service/caches.ts'
import { useSubscription } from '../../client/core/service/subscriptions.ts'
import { useDraft } from '../../client/kit/form/draft.ts'
import { RecordForm } from '../../client/kit/form/RecordForm.tsx'
import { Card } from '../../client/kit/Page.tsx'
import { Tabs } from '../../client/kit/Tabs.tsx'
import { AbtClass } from '../../contract/classes/classyear.ts'
import {
  colour,
  day,
  group,
  lines,
  list,
  moment,
  number,
  record,
  required,
  text,
  yesNo,
} from '../../contract/fields.ts'
import { SchemasschoolForm } from '../../contract/setup/school.ts'

const everyone = ['Students', 'Parents', 'Teachers']

/**
 * `bus` hangs on `byBus`, which starts as false. `school` is hidden from the person filling in the
 * form; its value comes from `stamp`.
 */
const Trip = record({
  title: required(text('Title', { max: 40 })),
  about: lines('About the trip'),
  seats: required(number('Seats', { whole: true, min: 1 })),
  on: required(day('Day')),
  leaves: text('Leaves at', { input: 'time' }),
  told: moment('Parents are told on'),
  active: required(yesNo('Open for sign-up')),
  byBus: yesNo('By bus', { input: 'radio' }),
  bus: required(text('Which bus', { when: { byBus: true }, input: 'select', choices: ['Route 1', 'Route 2'] })),
  who: list(text(), 'For', { input: 'checks', choices: everyone }),
  guide: text('Guide', { input: 'search', choices: { pick: 'teachlist' } }),
  children: list(text(), 'Children', { free: true }),
  colour: colour('Colour in the calendar'),
  key: text('Booking key', { secret: true, hint: 'From the travel agent.' }),
  last: number('How was the last one?', { min: 0, max: 5, input: 'stars' }),
  bring: list(text(), 'What to bring'),
  place: group(record({ name: text('Name'), street: text('Street') }), 'Meeting place'),
  stops: list(record({ where: required(text('Where')), minutes: number('Minutes') }), 'Stops'),
  school: required(text('', { input: 'hidden' })),
})

/**
 * Enough choices to show whether a long list stays quick. They are passed through `looks`, since
 * the schema's own `children` field names none.
 */
const children = Array.from({ length: 5000 }, (_, place) => ({ value: `S${place}`, label: `Child ${place}` }))

interface Saving {
  /**
   * Resolves once the value is stored and rejects when it can't be, with a message meant for the
   * person at the form.
   */
  save: (sent: unknown) => Promise<void>
}

/**
 * The draft is held here and not left to the form, because `start` depends on it: ticking "Open
 * for sign-up" turns the starting value of `who` from nobody into everyone. `refuse` objects to
 * exactly one stop; none at all, or two, will pass.
 */
function NewTrip({ save }: Saving) {
  const trip = useDraft()
  return (
    <RecordForm
      schema={Trip}
      draft={trip}
      start={{ byBus: false, who: trip.values.active ? everyone : [] }}
      looks={{ children: { choices: children } }}
      stamp={() => ({ school: 'GRN' })}
      refuse={({ stops }) => (stops?.length === 1 ? { stops: 'One stop is no round trip.' } : undefined)}
      save={save}
      submit="Add trip"
      reset="Start over"
      done="The trip is planned."
      failed="No trip: "
    />
  )
}

/**
 * The subscription brings the classes that `findOne` looks through, so there may be no record at
 * the first render.
 */
function StoredClass({ save }: Saving) {
  useSubscription('classes1', '')
  return (
    <RecordForm
      schema={AbtClass}
      fields={{ '': ['classDescription', 'enroll', 'enrollStDt'], People: ['studentList', 'classTeacher'] }}
      record={Classyear.findOne({ typeOfClass: 'Main' })}
      stamp={fromPickLists}
      save={save}
      done="Update done"
    />
  )
}

function LongSchool({ save }: Saving) {
  useSubscription('schools')
  return <RecordForm schema={SchemasschoolForm} record={school()} save={save} done="Update done" />
}

export default function FormWorkshop() {
  const sent = useSignal<unknown[]>([])
  // The pause leaves time to see the form while it is saving. "Mars" anywhere in the value makes
  // the saving fail, and a failed value is not listed.
  const save = async (value: unknown) => {
    await new Promise(resolve => setTimeout(resolve, 300))
    if (JSON.stringify(value).includes('Mars')) throw new Error('Mars is too far.')
    // Builds a new array, since a signal does not notice a `push` into the old one.
    sent.value = [...sent.value, value]
  }
  return (
    <>
      <Tabs
        tabs={Object.entries({ New: NewTrip, Stored: StoredClass, Long: LongSchool }).map(([name, Form]) => [
          name,
          () => (
            <Card>
              <Form save={save} />
            </Card>
          ),
        ])}
      />
      <output class="whitespace-pre-wrap text-xs">{JSON.stringify(sent.value, null, 1)}</output>
    </>
  )
}
