import { Page } from '../../kit/Page.tsx'
import type { StudentDay } from './DayParts.tsx'
import { DaySummary, summaryTitle } from './DaySummary.tsx'

/** A student's day, for the side panel of the class's diary. */
export default function StdDiarySumm(of: StudentDay) {
  return (
    <Page title={summaryTitle(of)}>
      <DaySummary of={of} />
    </Page>
  )
}
