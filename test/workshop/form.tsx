import { useSignal } from '@preact/signals'
import { Classyear } from '../../client/core/caches.ts'
import { fromPickLists } from '../../client/core/pickLists.ts'
import { state } from '../../client/core/state.ts'
import { useSubscription } from '../../client/core/subscriptions.ts'
import { RecordForm } from '../../client/kit/form/RecordForm.tsx'
import { Card } from '../../client/kit/Page.tsx'
import { Tabs } from '../../client/kit/Tabs.tsx'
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
import { AbtClass } from '../../contract/records/classyear.ts'
import { StudentSchema } from '../../contract/records/student.ts'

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
  who: list(text(), 'For', { input: 'checks', choices: ['Students', 'Parents', 'Teachers'] }),
  guide: text('Guide', { input: 'search', choices: { pick: 'teachlist' } }),
  children: list(text(), 'Children', { input: 'search' }),
  colour: colour('Colour in the calendar'),
  key: text('Booking key', { secret: true, hint: 'From the travel agent.' }),
  bring: list(text(), 'What to bring'),
  place: group(record({ name: required(text('Name')), street: text('Street') }), 'Meeting place'),
  stops: list(record({ where: required(text('Where')), minutes: number('Minutes') }), 'Stops'),
})

const many = Array.from({ length: 5000 }, (_, index) => ({ value: `S${index}`, label: `${index} Child ${index % 97}` }))

export default function FormWorkshop() {
  const sent = useSignal<unknown>(undefined)
  const save = async (value: unknown) => {
    await new Promise(resolve => setTimeout(resolve, 300))
    if (JSON.stringify(value).includes('Mars')) throw new Error('Mars is too far.')
    sent.value = value
  }
  useSubscription('classes1', '')
  const own = Classyear.findOne({ typeOfClass: 'Main' }, { sort: { class1: 1 } })
  state.class = own?._id
  return (
    <>
      <Tabs
        tabs={[
          [
            'New',
            () => (
              <Card title="A new trip">
                <RecordForm
                  schema={Trip}
                  start={{ byBus: false }}
                  looks={{
                    children: { choices: many, free: true },
                    'stops.where': { placeholder: 'Zoo' },
                  }}
                  refuse={trip => (trip.title === 'Test' ? { title: 'Give it a better title.' } : undefined)}
                  save={save}
                  submit="Add trip"
                  reset="Start over"
                  done="The trip is planned."
                  failed="No trip: "
                />
              </Card>
            ),
          ],
          [
            'Stored',
            () => (
              <Card title="A class">
                <RecordForm
                  schema={AbtClass}
                  fields={{ '': ['classDescription', 'enroll', 'enrollStDt'], People: ['studentList', 'classTeacher'] }}
                  record={own}
                  stamp={fromPickLists}
                  save={save}
                  done="Update done"
                />
              </Card>
            ),
          ],
          [
            'Long',
            () => (
              <Card title="Everything about a student">
                <RecordForm schema={StudentSchema} save={save} />
              </Card>
            ),
          ],
        ]}
      />
      <output class="whitespace-pre-wrap text-xs">{JSON.stringify(sent.value, null, 1)}</output>
    </>
  )
}
