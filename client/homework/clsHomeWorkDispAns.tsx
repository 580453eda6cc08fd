import { useMemo } from 'preact/hooks'
import { today } from '../../contract/days.ts'
import { state } from '../core/person/state.ts'
import { useAnswer } from '../core/service/answers.ts'
import { _ } from '../core/texts/index.ts'
import { Page } from '../kit/Page.tsx'
import { NoData, Shown } from '../kit/states.tsx'
import { ModelAnswer } from './HomeWorkParts.tsx'

/** The teacher's own answer. It leaves the service only when it is asked for, and only once the homework is over. */
export default function ClsHomeWorkDispAns() {
  const now = useMemo(() => new Date(), [today()])
  const solution = useAnswer('getansclshomework', state.record, now)
  return (
    <Page title={_('clsHomeWorkDispAns_1', 'Answer & Solution')}>
      <Shown of={solution}>
        {given => (given ? <ModelAnswer of={given} /> : <NoData>This shows after the submission date.</NoData>)}
      </Shown>
    </Page>
  )
}
