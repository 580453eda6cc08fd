/*
 * Draws the administrator's dashboard from one stored record of figures: first the counts of what
 * waits, then a set of bar charts. NewDash subscribes and picks the record, Waiting turns its dash
 * part into cards and a table of messages, and chartsOf turns the whole record into chart
 * descriptions. The dash part may be absent; the cards are then left out, while the charts are
 * still built, two of them without bars.
 */
import type { ComponentChildren } from 'preact'
import type { DatasetChart } from '../../contract/charts.ts'
import type { SchoolFigures } from '../../contract/setup/figures.ts'
import { state } from '../core/person/state.ts'
import { AdminDash } from '../core/service/caches.ts'
import { useSubscription } from '../core/service/subscriptions.ts'
import { _ } from '../core/texts/index.ts'
import { Chart } from '../kit/charts/Chart.tsx'
import { Card } from '../kit/Page.tsx'
import { Missing } from '../kit/states.tsx'
import { Table } from '../kit/Table.tsx'

/** For a school's administrator: what waits for action, and how the school is doing. */
export function NewDash() {
  const asked = useSubscription('admindsh')
  // Looked up at every drawing, by the school in context and the type, so another school in
  // context leads to another record.
  const figures = AdminDash.findOne({ schoolID: state.school, type: 'B' })
  // Figures that are already here are drawn even while the subscription is busy or has failed. If
  // it has ended without any, only the note below remains.
  if (!figures && (asked.busy || asked.error)) return <Missing of={asked} rows={6} />
  return (
    <div class="@container grid gap-4">
      {figures?.dash && <Waiting of={figures.dash} />}
      <p class="text-base-content/70 text-sm italic">
        {_('newDash_6', 'Note: Above report is based on data as of yesterday night')}
      </p>
      {figures && (
        <div class="grid @2xl:grid-cols-2 grid-cols-1 gap-4">
          {chartsOf(figures).map(([id, title, chart]) => (
            <Card key={id} title={title}>
              <Chart id={id} of={chart} />
            </Card>
          ))}
        </div>
      )}
    </div>
  )
}

/**
 * The counts of leave and requests are shown even at 0, but the admissions card only when there
 * are some. The !! matters there: a bare 0 before && would be drawn as text. With admissions there
 * are four cards in pairs; without them there are three, and the last one takes the full width.
 */
function Waiting({ of }: { of: NonNullable<SchoolFigures['dash']> }) {
  const { sleaveAppr, sleave, adm, reqAppr, reqList, eleaveAppr, msg } = of
  return (
    <>
      <div class="grid @2xl:grid-cols-2 grid-cols-1 gap-4 *:last:odd:col-span-full">
        <Action
          count={sleaveAppr}
          title={_('newDash_0', 'Approve Student Leave')}
          parts={sleave}
          href="/managestdleave"
        />
        {!!adm && <Action count={adm} title={_('newDash_2', 'Admission Applications')} />}
        <Action count={reqAppr} title={_('newDash_3', 'Request to Complete')} parts={reqList} href="/reqaccess" />
        <Action
          count={eleaveAppr}
          title={_('newDash_4', 'Approve Employee Leave')}
          href="/viewleavesapplications"
          link="Click here to approve requests"
        />
      </div>
      {msg && (
        <Card title={_('newDash_5', 'Messages Trend')}>
          <Table
            rows={msg}
            columns={[
              ['Date', each => <span class="whitespace-nowrap">{each.day}</span>],
              ['Msgs', each => each.stat.msgs ?? 0],
              ['SMS', each => each.stat.sms ?? 0],
              ['Notifications', each => each.stat.notifications ?? 0],
            ]}
          />
        </Card>
      )}
    </>
  )
}

interface ActionProps {
  /**
   * Undefined is shown as 0.
   */
  count: number | undefined
  title: ComponentChildren
  /**
   * How the count divides, by name; each entry becomes a line of its own.
   */
  parts?: Record<string, number>
  /** Where it is done. */
  href?: string
  link?: string
}

/**
 * Without an href the card only informs: both the call to action and the link are left out.
 */
const Action = ({ count = 0, title, parts = {}, href, link = 'Click here' }: ActionProps) => (
  <div class="card-box flex flex-col gap-1 text-sm">
    <h2 class="font-semibold text-base">
      <b class="mr-1 text-2xl text-primary">{count}</b> {title}
    </h2>
    {Object.entries(parts).map(([name, number]) => (
      <p key={name} class="flex justify-between gap-3">
        {name} : <b>{number}</b>
      </p>
    ))}
    {href && (
      <p class="mt-auto pt-2">
        <i>* {_('newDash_1', 'Action Required')} </i>
        <a class="link link-primary" href={href}>
          {link}
        </a>
      </p>
    )}
  </div>
)

const [blue, green, red] = ['#1392cc', '#28a745', '#dc3545'] as const

/**
 * The numbers stand in the order of the chart's labels, one for each.
 */
type Series = [label: string, colour: string, data: number[]]

/**
 * Labels and numbers are matched by position alone, so a number left out would shift the rest
 * under the wrong labels. Each series has one colour for all its bars.
 */
const bars = (labels: string[], ...series: Series[]): DatasetChart => ({
  type: 'bar',
  data: {
    labels,
    datasets: series.map(([label, backgroundColor, data]) => ({ label, backgroundColor, data })),
  },
  options: { plugins: { values: { shown: true } } },
})

/**
 * The id serves both as the key of the card and as the id of the chart, so no two may be alike.
 * The order of the list is the order on the page.
 */
function chartsOf(of: SchoolFigures): [id: string, title: string, chart: DatasetChart][] {
  // Without a dash part both lists are empty, and the first two charts have neither labels nor
  // bars.
  const { abslist = [], msg = [] } = of.dash ?? {}
  const days = (list: { day: string }[]) => list.map(each => each.day)
  // A kind that a day doesn't mention counts as 0, which keeps every series as long as the list of
  // days.
  const sent = (kind: 'msgs' | 'sms' | 'notifications') => msg.map(each => each.stat[kind] ?? 0)
  // The unallocated come as lists, of which only the length is drawn: 50 employees, 45 active and
  // 3 in the list give the bars 50, 45 and 3.
  const { teacherNos, activeTeacherNos, unallocTeachers, studentNos, activeStudentNos, unallocStudents } = of
  const { sklUsers, sklUsersS, sklUsersP, sklUsersT, sklUsersA, sklUsersSA, sklUsersPA, sklUsersBA } = of
  const { NoOfClasses, NoOfActiveClasses, NoOfActiveMainC, NoOfActiveBusC } = of
  return [
    ['a', 'Absence Trend', bars(days(abslist), ['Absence', blue, abslist.map(each => each.count)])],
    [
      'b',
      'Messages Trend',
      bars(
        days(msg),
        ['Msg', blue, sent('msgs')],
        ['SMS', green, sent('sms')],
        ['Notification', red, sent('notifications')],
      ),
    ],
    [
      'c1',
      'Resources',
      bars(
        ['Total', 'Active', 'UnAllocated'],
        ['Emp', blue, [teacherNos, activeTeacherNos, unallocTeachers.length]],
        ['Student', green, [studentNos, activeStudentNos, unallocStudents.length]],
      ),
    ],
    [
      'c2',
      'Users Distribution',
      bars(
        ['Total', 'Students', 'Parents', 'Staff', 'Admin', 'Super Appr', 'Primary Appr', 'Backup Appr'],
        ['Users', blue, [sklUsers, sklUsersS, sklUsersP, sklUsersT, sklUsersA, sklUsersSA, sklUsersPA, sklUsersBA]],
      ),
    ],
    [
      'c3',
      'Groups Distribution',
      bars(
        ['Total', 'Active', 'Classes', 'Bus'],
        ['Groups', blue, [NoOfClasses, NoOfActiveClasses, NoOfActiveMainC, NoOfActiveBusC]],
      ),
    ],
  ]
}
