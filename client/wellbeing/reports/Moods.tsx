/*
 * Draws happiness charts and grouped comments for the screens that report on a school or a class.
 * A screen asks for three answers and gives them to `Moods`, which waits for each separately.
 * `useSchoolNow` keeps one `Date` until the day changes; a new one at each render would make every
 * render ask a different question.
 */
import { Smile } from 'lucide-preact'
import { useId, useMemo } from 'preact/hooks'
import { today } from '../../../contract/days.ts'
import type { ChartItem, CommentGroup } from '../../../contract/wellbeing/reports.ts'
import { state } from '../../core/person/state.ts'
import { type Answered, useAnswer } from '../../core/service/answers.ts'
import { Chart } from '../../kit/charts/Chart.tsx'
import { Card, Page } from '../../kit/Page.tsx'
import { NoData, Shown } from '../../kit/states.tsx'
import { Tabs } from '../../kit/Tabs.tsx'

/**
 * `chartid` serves as key and as the chart's id, so it must be unique within the list.
 */
export const Charts = ({ of }: { of: ChartItem[] }) =>
  of.map(({ chartid, chartdata }) => (
    <Card key={chartid}>
      <Chart id={chartid} of={chartdata} />
    </Card>
  ))

/** What a fixed report asks about: the school, as it is today. */
export const useSchoolNow = () => ({ schoolId: state.school!, dt: useMemo(() => new Date(), [today()]) })

interface Props {
  charts: Answered<ChartItem[]>
  summary: Answered<ChartItem>
  comments: Answered<{ data1: CommentGroup[] }>
}

/** How some people have felt, and what they have told. */
export const Moods = ({ charts, summary, comments }: Props) => (
  <Tabs
    tabs={[
      [
        'Report',
        () => (
          <>
            <Shown of={summary}>{item => <Charts of={[item]} />}</Shown>
            <Shown of={charts}>{items => <Charts of={items} />}</Shown>
          </>
        ),
      ],
      ['Comments', () => <Shown of={comments}>{({ data1 }) => <Comments of={data1} />}</Shown>],
    ]}
  />
)

function Comments({ of }: { of: CommentGroup[] }) {
  // Browsers keep at most one of the `details` with the same name open, so opening a group closes
  // the last one; `useId` keeps the name from clashing with other lists.
  const name = useId()
  if (!of.length) return <NoData>Nobody has left a comment</NoData>
  return (
    <div class="grid gap-2">
      {of.map(({ reasonType, happyDueTo, reason }) => (
        <details
          key={reasonType + happyDueTo}
          name={name}
          class="collapse-arrow collapse border border-base-300 bg-base-100"
        >
          <summary class="collapse-title font-medium">
            {reasonType} - {happyDueTo} <span class="badge badge-soft badge-sm ml-1">{reason.length}</span>
          </summary>
          <div class="collapse-content wrap-anywhere grid gap-2 text-sm">
            {reason.map((text, index) => (
              <p key={index}>{text}</p>
            ))}
          </div>
        </details>
      ))}
    </div>
  )
}

export function SchoolMoods({ title, rtype }: { title: string; rtype?: 'Staff' }) {
  // Spreading undefined adds nothing, so without `rtype` the key is absent from the question
  // instead of being sent as undefined.
  const asked = { ...useSchoolNow(), ...(rtype && { rtype }) }
  return (
    <Page title={title} icon={Smile}>
      <p class="-mt-3 text-base-content/70 text-sm">Last 30 days report by default</p>
      <Moods
        charts={useAnswer('gdfSchoolData1', asked)}
        summary={useAnswer('gdfSchoolData', asked)}
        comments={useAnswer('gdfSchoolData2', asked)}
      />
    </Page>
  )
}
