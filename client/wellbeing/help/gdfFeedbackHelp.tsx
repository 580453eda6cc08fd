/*
 * Lists the school's requests for help, students and staff in separate tabs, the latest request
 * first, with buttons that show or hide each status. The subscription asks for the records and the
 * tables read them from the `HappyHelp` cache. From a row one can open the notes or close the
 * request, and closing is refused when the request has changed meanwhile.
 */
import { useSignal } from '@preact/signals'
import { CircleCheck, CircleX, HeartHandshake } from 'lucide-preact'
import type { HelpRequest } from '../../../contract/wellbeing/help.ts'
import { yesOrNo } from '../../../contract/words.ts'
import { slidePanel } from '../../core/navigation/slidePanel.ts'
import { state } from '../../core/person/state.ts'
import { ldate } from '../../core/school/helpers.ts'
import { HappyHelp } from '../../core/service/caches.ts'
import { useSubscription } from '../../core/service/subscriptions.ts'
import { asking } from '../../core/work/actions.ts'
import { ActionButton } from '../../kit/ActionButton.tsx'
import { Badge } from '../../kit/Badge.tsx'
import { Button } from '../../kit/Button.tsx'
import { Card, Page } from '../../kit/Page.tsx'
import { Missing } from '../../kit/states.tsx'
import { type Column, Table, TwoLines } from '../../kit/Table.tsx'
import { Tabs } from '../../kit/Tabs.tsx'

/**
 * The keys are the status values themselves: they label the buttons here, index `included` and
 * pick the badge's colour in `tones`, so a new status belongs in both objects.
 */
const filters = { Open: 'Include Open', InProgress: 'Include In Progress', Closed: 'Include Closed' }
const tones = { Open: 'bad', InProgress: 'waiting', Closed: 'good' } as const
const titles = { Student: 'Students', Staff: 'Staff' }

/** Who has asked for help in the daily check-in. */
export default function GdfFeedbackHelp() {
  const delivered = useSubscription('gdfhappyhelp')
  // 'Closed' is left out, which reads as undefined and hides those requests until its button is
  // pressed for the first time.
  const included = useSignal<Record<string, boolean>>({ Open: true, InProgress: true })

  const list = (recType: HelpRequest['recType']) => {
    // A request without a status counts as 'Open', just as its badge says, so it disappears with
    // the others when Open is switched off.
    const rows = HappyHelp.find({ type: 'Main', schoolId: state.school }, { sort: { latestReqDt: -1 } }).filter(
      request => request.recType === recType && included.value[request.status ?? 'Open'],
    )
    return (
      <Card title={titles[recType]}>
        {rows.length ? (
          <Table rows={rows} keyOf={row => row._id} columns={columnsFor(recType)} named={1} />
        ) : (
          <Missing of={delivered}>No requests for help of these kinds</Missing>
        )}
      </Card>
    )
  }
  return (
    <Page title="Managing Happiness" icon={HeartHandshake} wide>
      <div class="flex flex-wrap gap-2">
        {Object.entries(filters).map(([status, label]) => (
          <Button
            key={status}
            look="soft"
            aria-pressed={!!included.value[status]}
            onClick={() => {
              // A new object is assigned because changing the old one in place would not make the
              // page render again.
              included.value = { ...included.value, [status]: !included.value[status] }
            }}
          >
            {included.value[status] ? <CircleCheck size={18} /> : <CircleX size={18} />}
            {label}
          </Button>
        ))}
      </div>
      <Tabs
        // News of a request name it.
        first={HappyHelp.findOne({ _id: state.record, type: 'Main' })?.recType}
        tabs={[
          ['Student', () => list('Student')],
          ['Staff', () => list('Staff')],
        ]}
      />
    </Page>
  )
}

const column = (above: string, below: string, cell: Column<HelpRequest>[1]): Column<HelpRequest> => [
  <TwoLines key={above} of={[above, below]} />,
  cell,
]

/**
 * The class column exists only for students, so their table has ten columns and that of the staff
 * nine. `recType` also heads the first two columns.
 */
const columnsFor = (recType: HelpRequest['recType']): Column<HelpRequest>[] => [
  column(recType, 'Id', row => row.recId),
  column(recType, 'Name', row => <b>{row.name}</b>),
  column('External', 'Help', row => yesOrNo(row.externalHelp)),
  column('Internal', 'Help', row => yesOrNo(row.internalHelp)),
  ...(recType === 'Student' ? [column('Class', 'Details', row => row.classDetail.join(' '))] : []),
  column('Last Req', 'Date', row => row.latestReqDt),
  column('Dates', 'Requested', row => row.reqDts.join(' ')),
  column('Last', 'Update', row => ldate(row.lastUpdDt)),
  ['Status', ({ status }) => <Badge tone={tones[status ?? 'Open']}>{status ?? 'Open'}</Badge>],
  ['Actions', row => <Actions of={row} />],
]

/**
 * `lastUpdDt` is the value from the row as it was drawn. Before closing, it is compared with the
 * one now in the cache, so an update that arrived while the question stood open stops the closing.
 * Both go through `Number` because two Date objects are never equal by identity. If the request
 * has left the cache, the result is NaN, which equals nothing, so it is refused as well.
 */
const Actions = ({ of: { _id, recId, name, recType, lastUpdDt } }: { of: HelpRequest }) => (
  <div class="flex gap-1">
    <Button look="soft" onClick={() => slidePanel.showPanel('gdfFeedbackNotes', { recId, name, recType })}>
      Notes
    </Button>
    <ActionButton
      label="Close"
      look="ghost"
      ask={asking.sure(
        'This will change the status to Closed. Do this only when one on one has happened and help has been given and all actions are closed!',
        'Yes, close it!',
      )}
      run={async () => {
        // Wishes of one day change nothing else of the request.
        if (Number(HappyHelp.findOne({ _id, type: 'Main' })?.lastUpdDt) !== Number(lastUpdDt))
          throw new Error(`There is news of ${name}. Please look at it first.`)
        // Sets only the status; the notes and dates of the request are not part of this update.
        await HappyHelp.update(_id, { set: { status: 'Closed' } })
      }}
      done="It has been closed. Another action under “Notes” takes it up again."
    />
  </div>
)
