/*
 * Offers the attendance of a period as a choice of reports, fetches the chosen one and draws it.
 * `options` ties each label to the call that answers it; `TakenForm` gives out the place in that
 * list, `useTaken` looks it up and asks, and `Taken` draws whichever sections came back. `inFull`
 * has to be the same in all three, or the form, the question and the tables won't fit together.
 */
import type { AttendanceDetails, AttendanceGrid, AttendanceTotals } from '../../../contract/attendance/reports.ts'
import { state } from '../../core/person/state.ts'
import { call } from '../../core/service/connection.ts'
import { briefly, type Manner, useReport } from '../../core/work/reports.ts'
import { type Period, period, ReportForm } from '../../kit/report/ReportForm.tsx'
import { Grids } from './Grids.tsx'
import { ByClass, ByDate, Summaries, Totals } from './Sections.tsx'

/** The attendance that was taken, in five ways. The office's page offers less than the page of the reports does. */

type Sections = Partial<AttendanceDetails & Pick<AttendanceTotals, 'absDetail5'> & { grids: AttendanceGrid[] }>

type Ask = (school: string, from: string, to: string, inFull: boolean) => Promise<Sections>

/**
 * Fixes which of the three sections to ask for and returns the function that asks. It has no use
 * for `inFull`.
 */
const inSections =
  (...which: [byClass: boolean, byDate: boolean, summary: boolean]): Ask =>
  (school, from, to) =>
    call('schlAbs4', school, from, to, ...which)

/**
 * The place in this list is the value of the choice, so '3' asks for the totals. The last entry is
 * the one left out when the form isn't in full, so a new report for everybody has to go before it.
 */
const options: [label: string, ask: Ask][] = [
  ['Class wise Attendance Details', inSections(true, false, false)],
  ['Date wise Attendance Details(detailed)', inSections(false, true, false)],
  ['Date wise Attendance Details(summary)', inSections(false, false, true)],
  [
    'Date wise Attendance Total Details(summary)',
    async (school, from, to, inFull) => ({
      absDetail5: (await call('schlAbs5', school, from, to, false, inFull ? undefined : true)).absDetail5,
    }),
  ],
  [
    'Class-Student wise Attendance',
    async (school, from, to) => ({ grids: await call('schlAbs6', school, from, to, undefined) }),
  ],
]

export type Chosen = Period & { option: string }

/**
 * What the caller gives as `manner` comes last and so overrides `briefly`. The school is read when
 * the report runs.
 */
export const useTaken = (inFull: boolean, manner?: Manner) =>
  useReport(({ from, to, option }: Chosen) => options[Number(option)]![1](state.school!, from, to, inFull), {
    ...briefly,
    ...manner,
  })

interface FormProps {
  inFull?: boolean
  run: (chosen: Chosen) => Promise<boolean>
  onDone?: () => void
}

export function TakenForm({ inFull, ...form }: FormProps) {
  // Cutting from the end keeps the numbers of the others: '0' to '3' mean the same in the short
  // form as in the full one.
  const choices = (inFull ? options : options.slice(0, -1)).map(([label], index) => ({ value: String(index), label }))
  const option = { label: 'Report', type: 'radio', choices, missing: 'Select a report option' } as const
  return (
    <>
      <h3 class="mb-3 font-semibold">Attendance Reports Classes(Main)</h3>
      <ReportForm choices={{ ...period(), option }} {...form} />
    </>
  )
}

/**
 * Only sections that are there get drawn. An empty list still counts as there, and its `Pages`
 * then says that no attendance was taken.
 */
export const Taken = ({ of, inFull = false }: { of: Sections; inFull?: boolean }) => (
  <>
    {of.absDetail2 && <ByClass of={of.absDetail2} classTypes={inFull} />}
    {of.absDetail3 && <ByDate of={of.absDetail3} classTypes={inFull} />}
    {of.absDetail4 && <Summaries of={of.absDetail4} classTypes={inFull} />}
    {of.absDetail5 && <Totals of={of.absDetail5} classTypes={inFull} />}
    {of.grids && <Grids of={of.grids} />}
  </>
)
