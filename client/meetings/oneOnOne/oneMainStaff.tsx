/*
 * Pages through the school's employees and shows each with earlier and coming meetings, which
 * reach the screen by two ways that meet at today's midnight. A server report brings the staff
 * rows with their earlier meetings in recl, while a subscription fills the cache with the others.
 * Meetings joins both for one employee, and Actions sets up a new meeting or opens the history.
 * Changes in the cache show by themselves, but the report has to be run again.
 */
import { Handshake } from 'lucide-preact'
import { useEffect } from 'preact/hooks'
import { momentOn, today } from '../../../contract/days.ts'
import { StaffMeetingSchema, type StaffRow } from '../../../contract/meetings/oneOnOne.ts'
import { withId } from '../../../contract/words.ts'
import { slidePanel } from '../../core/navigation/slidePanel.ts'
import { ownEmployee } from '../../core/person/own.ts'
import { state } from '../../core/person/state.ts'
import { ldate } from '../../core/school/helpers.ts'
import { OneOnOneStaff } from '../../core/service/caches.ts'
import { call, offline } from '../../core/service/connection.ts'
import { useSubscription } from '../../core/service/subscriptions.ts'
import { useReport } from '../../core/work/reports.ts'
import { Button } from '../../kit/Button.tsx'
import { FormButton } from '../../kit/form/FormDialog.tsx'
import { Card, Page } from '../../kit/Page.tsx'
import { Pager, usePages } from '../../kit/Pager.tsx'
import { Loading } from '../../kit/states.tsx'
import { Table, TwoLines } from '../../kit/Table.tsx'
import { appointment, useSetUp } from './forms.ts'

const perPage = 10

/** Every employee with the meetings to come and the last ones. */
export default function OneMainStaff() {
  // The report, the subscription and the cache query in Meetings all take this same moment. With
  // different limits a meeting could show twice or drop out between the two sources.
  const midnight = momentOn(today())
  const list = useReport(() => call('onemainstafflist', state.school!, midnight), {
    failed: () => ['Error!', 'Error getting data'],
  })
  // Earlier meetings come with the list, so it is asked for again once one may have been changed.
  const editing = slidePanel.screen.value === 'oneMainStaffUpd'
  // Runs on the first render, when the edit panel closes and when the connection returns. Opening
  // the panel also triggers the effect, but the condition then skips the call, as it does for a
  // reconnection while the panel is open.
  useEffect(() => {
    if (!editing && !offline.value) void list.run()
  }, [editing, offline.value])
  // stafflkey comes with the report, so it is undefined at first and the arguments change once the
  // list has arrived.
  useSubscription('oneononestaff', state.school, midnight, list.value?.stafflkey)

  // Before the first answer this is an empty list, and Loading shows below the table. A later run
  // keeps Loading away as long as list.value still holds the earlier answer.
  const shown = usePages(list.value?.staffl ?? [], perPage)
  return (
    <Page title="One on One Meetings" icon={Handshake}>
      <Card title="Staff List and Meetings">
        <Pager of={shown} />
        <Table
          rows={shown.rows}
          keyOf={row => row._id}
          called={row => row.staffName}
          columns={[
            [<TwoLines of={['Staff Name', 'Meetings']} />, row => <Meetings of={row} from={midnight} />],
            ['Action', row => <Actions of={row} />],
          ]}
        />
        {list.busy && !list.value && <Loading />}
      </Card>
    </Page>
  )
}

function Meetings({ of: { _id, staffName, staffId, recl }, from }: { of: StaffRow; from: Date }) {
  const toCome = OneOnOneStaff.find({ staffIdKey: _id, startDtTime: { $gte: from } }, { sort: { startDtTime: -1 } })
  // Cached meetings are renamed to the recid, dt and stat of the recl entries, so one button
  // serves both. The coming ones stand first, latest date at the front; recl keeps the order in
  // which it came.
  const meetings = [...toCome.map(each => ({ recid: each._id, dt: each.startDtTime, stat: each.status })), ...recl]
  return (
    <>
      <p class="font-medium">
        {staffName} - {staffId}
      </p>
      <div class="flex flex-wrap gap-x-3">
        {meetings.map(({ recid, dt, stat }) => (
          <button
            key={recid}
            type="button"
            class="link link-primary min-h-10 text-left"
            onClick={() => slidePanel.showPanel('oneMainStaffUpd', { id: recid })}
          >
            {ldate(dt)}({stat})
          </button>
        ))}
      </div>
    </>
  )
}

function Actions({ of: { _id: id, staffId, staffName } }: { of: StaffRow }) {
  const isOneself = id === ownEmployee()
  // The refuse given below comes after the spread of setUp and so replaces the shared check; it
  // must call setUp.refuse itself. On the user's own row it answers 'not allowed' whatever was
  // entered.
  const setUp = useSetUp()
  const view = () => slidePanel.showPanel('oneMainStaffView', { id, name: withId(staffName, staffId, 'Id:') })
  return (
    <div class="flex gap-1">
      <FormButton
        {...setUp}
        label="Set"
        look="soft"
        schema={StaffMeetingSchema}
        fields={appointment}
        stamp={{ staffIdKey: id, schoolId: state.school, status: 'Scheduled' }}
        refuse={meeting => (isOneself ? { staffIdKey: 'not allowed' } : setUp.refuse(meeting))}
        save={meeting => OneOnOneStaff.insert(meeting)}
      >
        You are setting up meeting for {staffName} (Id: {staffId})
      </FormButton>
      <Button look="soft" onClick={view}>
        View
      </Button>
    </div>
  )
}
