/*
 * Runs two reports side by side, each with a result area of its own. The choices from the dialog
 * go to the grid, whose answer becomes a table with a column for each day. The two buttons feed
 * the summary, so whichever is pressed, its text appears in the same place.
 */
import { briefly, patiently, useReport } from '../../client/core/work/reports.ts'
import { Button } from '../../client/kit/Button.tsx'
import { DialogButton } from '../../client/kit/DialogButton.tsx'
import { Html } from '../../client/kit/Html.tsx'
import { askPeriod, askToRun, type Period, period, ReportForm } from '../../client/kit/report/ReportForm.tsx'
import { ReportResult } from '../../client/kit/report/ReportResult.tsx'
import { Table } from '../../client/kit/Table.tsx'
import { eachDay } from '../../contract/days.ts'

/**
 * The key `type` is also the name under which the grid's run function takes the choice, so the two
 * must change together.
 */
const choices = {
  ...period('Info!'),
  type: {
    label: 'Type',
    type: 'radio' as const,
    choices: ['Student', 'Staff'].map(value => ({ value, label: value })),
    missing: 'Select a type option',
  },
}

/** A page of two reports: one whose choices stand in a dialog, and one that two buttons share. */
export default function Reports() {
  // Only the type and the days come from the run; the forty rows are made up when the table is
  // drawn.
  const grid = useReport(
    async ({ from, to, type }: Period & { type: string }) => ({ type, days: eachDay(from, to) }),
    briefly,
  )
  const summary = useReport(async (about: string) => `<h3>Summary of ${about}</h3>`, patiently)
  // A falsy answer to the question ends it here, and the summary is not run.
  const ofSchool = async () => (await askToRun()) && summary.run('the school')
  // Without a period nothing runs, so an earlier summary is not replaced from here.
  const ofPeriod = async () => {
    const days = await askPeriod()
    if (days) await summary.run(`${days.from} to ${days.to}`)
  }
  return (
    <>
      <div class="flex flex-wrap gap-2">
        <DialogButton label="Run Report" title="Select Options">
          {close => <ReportForm choices={choices} run={grid.run} onDone={close} />}
        </DialogButton>
        <Button onClick={ofSchool}>School</Button>
        <Button onClick={ofPeriod}>Period</Button>
      </div>
      <ReportResult of={summary}>{markup => <Html of={markup} />}</ReportResult>
      <ReportResult of={grid}>
        {({ type, days }) => (
          <Table
            rows={Array.from({ length: 40 }, (_, place) => `${type} ${place + 1}`)}
            columns={[['Name', name => name], ...days.map((day): [string, () => string] => [day, () => 'Present'])]}
          />
        )}
      </ReportResult>
    </>
  )
}
