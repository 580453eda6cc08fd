/*
 * Asks which marks to analyse and sends the person on to the result. The choices on offer come
 * from `getRepAParm`; the request made of them is tried on the server, kept on the device and then
 * read back by the result page.
 */
import { ChartColumn } from 'lucide-preact'
import { AnalysisRequest, type ClassAnalyticsChoices } from '../../../contract/results/analytics.ts'
import { go, routeName } from '../../core/navigation/router.ts'
import { state } from '../../core/person/state.ts'
import { useAnswer } from '../../core/service/answers.ts'
import { call } from '../../core/service/connection.ts'
import { _ } from '../../core/texts/index.ts'
import { RecordForm } from '../../kit/form/RecordForm.tsx'
import { Card, Page } from '../../kit/Page.tsx'
import { NoData, Shown } from '../../kit/states.tsx'
import { failed } from '../marks/grid.ts'
import { keepAnalysis } from './lastAnalysis.ts'

/** Chooses the marks to analyse: of the whole school, or of the class in context, as the address says. */
export default function ResultAnalytics() {
  // The route name and the class are part of the question, so the same screen can serve the school
  // and a class. Without a class an empty string is sent.
  const choices = useAnswer('getRepAParm', state.school, routeName(), state.class ?? '')
  return (
    <Page title={_('resultAnalytics_1', 'Class Marks Analytics')} icon={ChartColumn} classMenu>
      <Shown of={choices}>
        {of => (of.class1.length ? <Request of={of} /> : <NoData>no results to analyse</NoData>)}
      </Shown>
    </Page>
  )
}

/**
 * Shown only when there is at least one class to choose. Note that the years arrive as `year` but
 * fill the field `currYear`.
 */
const Request = ({ of }: { of: ClassAnalyticsChoices }) => (
  <Card>
    <RecordForm
      schema={AnalysisRequest}
      passing
      looks={{
        class1: { choices: of.class1 },
        subject: { choices: of.subject },
        term: { choices: of.term },
        reference: { choices: of.reference },
        currYear: { choices: of.year },
      }}
      save={async request => {
        // Whoever can't have the analysis keeps the form, and the last one.
        await call('getRepAParmA', request)
        // Reached only if the call succeeded, and finished before `after` opens the result page,
        // which looks the request up on the device. The answer of the call itself is not handed
        // over.
        await keepAnalysis(request)
      }}
      after={() => go('/classanalyticsResult')}
      submit="Create Report"
      done="Got Data - processing now"
      failed={failed}
    />
  </Card>
)
