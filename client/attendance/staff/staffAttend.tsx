/*
 * Lets an employee register attendance with a time, a position and a type, and lists the
 * registrations apart from the days the school has recorded. `register` goes step by step: it asks
 * for the type, waits for the position and only then calls the server. It hands nothing to the
 * lists, which read `TeacherAbs` and `TeacherOther` from the caches once the `attendReg`
 * subscription has arrived.
 */
import dayjs from 'dayjs'
import { Check, MapPinCheck } from 'lucide-preact'
import { dayFor } from '../../../contract/attendance/staff.ts'
import { yesOrNo } from '../../../contract/words.ts'
import { currentPosition, lastPosition } from '../../core/device/position.ts'
import { state } from '../../core/person/state.ts'
import { ldatet } from '../../core/school/helpers.ts'
import { TeacherAbs, TeacherOther } from '../../core/service/caches.ts'
import { call } from '../../core/service/connection.ts'
import { useSubscription } from '../../core/service/subscriptions.ts'
import { _ } from '../../core/texts/index.ts'
import { asking } from '../../core/work/actions.ts'
import { toast } from '../../core/work/notices.ts'
import { useTask } from '../../core/work/tasks.ts'
import { DeleteButton } from '../../kit/ActionButton.tsx'
import { Button } from '../../kit/Button.tsx'
import { Card, Page } from '../../kit/Page.tsx'
import { ScrollBox } from '../../kit/ScrollBox.tsx'
import { Arrived } from '../../kit/states.tsx'
import { type Column, Table } from '../../kit/Table.tsx'
import { typeChoices } from './types.ts'

/** An employee registers being at work, and sees what the school has made of it. */
export default function StaffAttend() {
  const asked = useSubscription('attendReg', state.school, state.employee)
  // One task serves both buttons, so the round one shows as busy also when the run was started
  // from the top of the page.
  const registering = useTask(register)
  const link = (
    <Button look="soft" onClick={registering}>
      {_('staffAttend_2', 'Register Attendance')}
    </Button>
  )
  const invitation = `${_('staffAttend_3', 'Click to register')} ${_('staffAttend_4', 'Attendance')}`
  return (
    <Page title={_('staffAttend_1', 'My Attendance')} icon={MapPinCheck} actions={link} wide>
      <div class="card-box grid justify-items-center gap-3">
        <h2 class="font-semibold">{invitation}</h2>
        <Button class="btn-circle size-20" aria-label={invitation} busy={registering.busy} onClick={registering}>
          {!registering.busy && <Check size={40} />}
        </Button>
      </div>
      <Arrived of={asked}>
        <Registrations />
        <RecordedDays />
      </Arrived>
    </Page>
  )
}

/** A device may never say that it has no position. */
const patience = 30_000

async function register() {
  // Both are fixed before the first wait. The server thus gets the time of the tap, the same that
  // the question shows: a tap at 9:00 with a position found at 9:01 is registered as 9:00. A
  // change of `state.employee` during the waits doesn't change whose attendance it is.
  const [tapped, employee] = [new Date(), state.employee!]
  // Forgets the position of an earlier attempt, which would otherwise still stand while this one
  // is waiting or after it is given up.
  lastPosition.value = undefined
  // `asking.radio` returns a function that puts the question, and the `()` at the end calls it at
  // once.
  const type = await asking.radio('Register your Attendance', typeChoices, {
    text:
      `Your attendance will be taken with date-time as  ${dayjs(tapped).format('ddd, MMM D, YYYY h:mm A')}\n\n` +
      'You should do this from mobile. You should also give permission to allow GPS access otherwise attendance will not be registered',
    label: 'From Where:',
    missing: 'You need to select option!',
    confirm: 'Yes, register attendance!',
  })()
  // Without a choice it ends quietly, before the device is asked for its position.
  if (!type) return
  // A refusal, a failure or the end of the wait all become undefined here, so the one test below
  // handles them instead of an error leaving the task.
  const position = await currentPosition(patience).catch(() => undefined)
  lastPosition.value = position
  // The position is required, so nothing is sent without it. `void` drops the toast's result, so
  // that this path returns undefined like the others.
  if (!position) return void toast.error('could not get your gps position', 'Error')
  toast.info('Got your current position.')
  // A failure of this call isn't caught here: it skips the success message and passes to
  // `useTask`.
  const result = await call('staffAttendReg', employee, tapped, position, type)
  toast.success(`Registered Attendance ${result}`, 'Success!')
}

/**
 * Sorts by when a registration was made, not by the day it is for.
 */
const newestFirst = { sort: { createdDt: -1 } } as const

/**
 * A function and not a constant, so that the headings are looked up at each drawing and not once
 * when the module loads. It asks only for `forDate` and `createdDt`, which lets both tables share
 * it.
 */
const when = (): Column<{ forDate: string; createdDt: Date }>[] => [
  [_('staffAttend_6', 'Date'), row => <span class="whitespace-nowrap">{dayFor(row.forDate)}</span>],
  [_('staffAttend_7', 'Recorded At'), row => ldatet(row.createdDt)],
]

function Registrations() {
  const rows = TeacherAbs.find({ teacherId: state.employee }, newestFirst)
  // `toPrecision(4)` keeps four significant digits, not four decimals: 12.97161 is shown as 12.97
  // and 103.8198 as 103.8. A row without `gpsPos` leaves its cell empty.
  return (
    <Card title={_('staffAttend_5', 'My Attendance(Last 100)')}>
      <ScrollBox label="Registrations" class="-mx-2 max-h-120 px-2">
        <Table<(typeof rows)[number]>
          rows={rows}
          keyOf={row => row._id}
          empty="You have not registered yet"
          columns={[
            ...when(),
            ['Type', row => row.attendType],
            [_('staffAttend_8', 'Approved'), row => yesOrNo(row.approved)],
            [_('staffAttend_9', 'GPS'), row => row.gpsPos?.map(degrees => degrees.toPrecision(4)).join(',')],
            [_('staffAttend_10', 'Distance(K)'), row => row.distFrom],
            [_('staffAttend_11', 'Action'), row => <Delete id={row._id} />],
          ]}
        />
      </ScrollBox>
    </Card>
  )
}

/**
 * Needs the ID of the registration, which the table also uses as the key of the row.
 */
const Delete = ({ id }: { id: string }) => (
  <DeleteButton
    label={_('staffAttend_12', 'Delete')}
    class="-mx-3 -my-2 text-error"
    run={() => call('staffAttendRegDel', id)}
    done="Deleted "
    toast
  />
)

function RecordedDays() {
  // `TeacherOther` holds other kinds of record too, such as leave, so the type has to be part of
  // the filter. The order follows the day itself, unlike that of the registrations.
  const rows = TeacherOther.find({ type: 'Absence', teacherId: state.employee }, { sort: { forDate: -1 } })
  // Present is the reverse of the stored `absence`: a set value reads 'No', while 0 or a missing
  // one reads 'Yes'.
  return (
    <Card title={_('staffAttend_5', 'My Attendance(Last 100)')}>
      <p class="-mt-2 mb-3 text-base-content/70 text-sm">As the school has recorded it</p>
      <ScrollBox label="Recorded days" class="-mx-2 max-h-72 px-2">
        <Table<(typeof rows)[number]>
          rows={rows}
          keyOf={row => row._id}
          empty="No day is recorded yet"
          columns={[...when(), ['Present', row => (row.absence ? 'No' : 'Yes')], ['Type', row => row.attendType]]}
        />
      </ScrollBox>
    </Card>
  )
}
