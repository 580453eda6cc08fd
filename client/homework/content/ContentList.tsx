/*
 * Lays a class's content out in tabs. The cards of the first tab come from the caller as children;
 * the chart and the folders are drawn from views that the service makes, which useViews supplies
 * both as a first answer and as a function to have them made anew. A further tab appears when the
 * caller passes an analysis, for which the Analysis component here offers a report from a chosen
 * day on.
 */
import { ChevronRight } from 'lucide-preact'
import type { ComponentChildren, ComponentProps } from 'preact'
import { addDays, type CalendarDate, dateOf, today } from '../../../contract/days.ts'
import { wholeClass } from '../../../contract/homework/content.ts'
import { state } from '../../core/person/state.ts'
import { useAnswer } from '../../core/service/answers.ts'
import { call } from '../../core/service/connection.ts'
import { _ } from '../../core/texts/index.ts'
import { useReport } from '../../core/work/reports.ts'
import { Button } from '../../kit/Button.tsx'
import { HiddenNote } from '../../kit/HiddenNote.tsx'
import { Card, Page } from '../../kit/Page.tsx'
import { ReportForm } from '../../kit/report/ReportForm.tsx'
import { ReportResult } from '../../kit/report/ReportResult.tsx'
import { ReportTable } from '../../kit/report/ReportTable.tsx'
import { Tabs } from '../../kit/Tabs.tsx'
import { classAndChild } from './classes.ts'
import { Folders, Refreshable } from './Refreshable.tsx'
import { Skyline } from './Skyline.tsx'

interface ViewProps {
  /**
   * The service call that yields the views; the first answer and the refresh both go through it.
   */
  views: 'getClslRepo' | 'getClsQuiz' | 'getFlipRepo'
  /** For whom the views are made, where that is not the whole class. */
  student?: string
  /** The skyline tells what has been answered. */
  progress?: boolean
  onOpen: (id: string) => void
}

interface Props extends ViewProps, ComponentProps<typeof Page> {
  /** An `Analysis`. */
  analysis?: ComponentChildren
}

/** The homework, class work or assessments of the class in context: as cards, as a skyline, in folders and as a report. */
export function ContentList({ views, student, progress, onOpen, analysis, children, ...page }: Props) {
  // Packs what both view tabs need, so that the chart and the folders ask for the same student and
  // open items in the same way.
  const view = { views, student, progress, onOpen }
  const tabs: ComponentProps<typeof Tabs>['tabs'] = [
    [_('clsHomeWorkList_3', 'List'), () => children],
    [_('clsHomeWorkList_22', 'Chart'), () => <ChartTab {...view} />],
    [_('clsHomeWorkList_4', 'Folder'), () => <FolderTab {...view} />],
  ]
  // Added last, so the other tabs keep their positions whether or not there is an analysis.
  if (analysis) tabs.push([_('clsHomeWorkList_5', 'Analyse'), () => analysis])
  // The key mounts the page anew when the class or the student changes, so nothing held inside
  // carries over to the other class. Without a student it ends in "undefined", which is just as
  // stable.
  return (
    <Page key={`${state.class} ${student}`} {...page} about={classAndChild()} wide>
      <HiddenNote />
      <Tabs tabs={tabs} />
    </Page>
  )
}

/**
 * Falls back to `wholeClass` when no student is given. It contains a hook, so it has to be called
 * while a component renders.
 */
const useViews = ({ views, student = wholeClass }: ViewProps) => ({
  first: useAnswer(views, state.school, state.class, student, false),
  // Differs from `first` in the last argument, true for false, and runs when it is called, with
  // the school and class of that moment.
  anew: () => call(views, state.school!, state.class!, student, true),
})

/**
 * A component of its own, so that the hook in useViews belongs to the tab's content and not to
 * ContentList.
 */
const ChartTab = (view: ViewProps) => (
  <Refreshable title={_('clsHomeWorkList_18', 'Skyline View')} {...useViews(view)}>
    {({ n }) => <Skyline of={n} name={`${view.views} ${state.class}`} progress={view.progress} onOpen={view.onOpen} />}
  </Refreshable>
)

const FolderTab = (view: ViewProps) => <Folders {...useViews(view)} nodesIn={({ f }) => f} onOpen={view.onOpen} />

/** Opens what its card is about. The whole card is its target, for a thumb. */
export const Goto = ({ to, onClick }: { to: string; onClick: () => void }) => (
  <Button
    look="ghost"
    class="text-primary after:absolute after:inset-0 active:translate-none"
    aria-label={`${_('clsHomeWorkList_17', 'Goto')} ${to}`}
    onClick={onClick}
  >
    {_('clsHomeWorkList_17', 'Goto')}
    <ChevronRight size={18} />
  </Button>
)

/**
 * `Line` ties the rows that `run` delivers to the columns and the row handler of the table, so a
 * column for a field that the rows lack is a type error.
 */
interface AnalysisProps<Line extends object>
  extends Pick<ComponentProps<typeof ReportTable<Line>>, 'columns' | 'onRow' | 'download'> {
  run: (from: CalendarDate) => Promise<Line[]>
}

/** Who has answered what since a day, and how well. */
export function Analysis<Line extends object>({ run, ...table }: AnalysisProps<Line>) {
  // The form delivers the day as text; `dateOf` converts it before the caller's `run` gets it.
  const report = useReport(({ from }: { from: string }) => run(dateOf(from)))
  // Starts 30 days back: on 31 May the field proposes 1 May. `as const` keeps "date" as a literal
  // type instead of a plain string.
  const from = {
    label: _('clsHomeWorkList_20', 'Report from Date'),
    type: 'date',
    value: addDays(today(), -30),
    missing: 'Date needs to be entered',
  } as const
  return (
    <>
      <Card>
        <ReportForm choices={{ from }} run={report.run} submit={_('clsHomeWorkList_21', 'Run Report')} />
      </Card>
      <ReportResult of={report}>{rows => <ReportTable rows={rows} height={500} {...table} />}</ReportResult>
    </>
  )
}
