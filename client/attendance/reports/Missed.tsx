/*
 * Asks which main classes took attendance on which days of a period, and shows the answer.
 * `useMissed` makes the report, `MissedForm` gives its `run` a period, and `Missed` draws what
 * came back. The three are separate so that a page can place the form and the result where it
 * likes.
 */
import { Fragment } from 'preact'
import type { MissedAttendance } from '../../../contract/attendance/reports.ts'
import { state } from '../../core/person/state.ts'
import { call } from '../../core/service/connection.ts'
import { type Manner, useReport } from '../../core/work/reports.ts'
import { Card } from '../../kit/Page.tsx'
import { type Period, period, ReportForm } from '../../kit/report/ReportForm.tsx'
import { Table } from '../../kit/Table.tsx'

/** Which main classes have taken attendance on which days. */

export const useMissed = (manner?: Manner) =>
  useReport(({ from, to }: Period) => call('schlAbs2', state.school!, from, to), {
    wait: ['Info!', 'Working on the report.. It may take time.'],
    ...manner,
  })

/**
 * `run` and `onDone` go on to the form unchanged.
 */
export const MissedForm = (props: { run: (period: Period) => Promise<boolean>; onDone?: () => void }) => (
  <>
    <h3 class="mb-3 font-semibold">Reports Classes(Main) which have not entered Attendance</h3>
    <ReportForm choices={period('Info!')} {...props} />
  </>
)

/**
 * The semicolon sticks to its name, and the space outside the span is where a long list may wrap.
 * Names serve as keys, so they have to differ within a list.
 */
const listed = (classes: string[]) =>
  classes.map(name => (
    <Fragment key={name}>
      <span class="whitespace-nowrap">{name};</span>{' '}
    </Fragment>
  ))

/**
 * A day without `presence` is taken for a holiday: both columns say so and its class lists aren't
 * shown, even if they have names in them.
 */
export const Missed = ({ of: { clsMaster, rDet } }: { of: MissedAttendance }) => (
  <Card title="Attendance Missed Report">
    <p class="mb-3 text-sm">
      <b>Main Classes:</b> {listed(clsMaster)}
    </p>
    <Table
      rows={rDet}
      empty="This period is still to come"
      toneOf={day => (day.presence ? undefined : 'waiting')}
      columns={[
        ['Date', day => <span class="whitespace-nowrap">{day.aDate}</span>],
        ['Attendance Taken', day => (day.presence ? listed(day.given) : 'Holiday Probably')],
        ['Attendance Missed', day => (day.presence ? listed(day.missed) : 'Holiday Probably')],
      ]}
    />
  </Card>
)
