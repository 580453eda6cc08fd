/*
 * Shows the findings of a single check-up without a form, and passes the student's name to the
 * page once the record is found. Until then `Missing` stands in for the card.
 */
import { HeartPulse } from 'lucide-preact'
import { state } from '../../core/person/state.ts'
import { useSubscription } from '../../core/service/subscriptions.ts'
import { _ } from '../../core/texts/index.ts'
import { Card, Page } from '../../kit/Page.tsx'
import { Missing } from '../../kit/states.tsx'
import { checkUp, Findings } from './Findings.tsx'

/** One check-up in full. */
export default function MedicalShow1({ id = state.record }) {
  // `id` falls back to `state.record` when the prop is undefined, and the subscription and the
  // lookup below must use the same one.
  const asked = useSubscription('studentotherS', id)
  const record = checkUp(id)
  return (
    <Page title={_('MedicalShow_5', 'Medical Test Info')} icon={HeartPulse} about={record?.studentName}>
      {record ? (
        <Card>
          <Findings of={record} />
        </Card>
      ) : (
        <Missing of={asked} />
      )}
    </Page>
  )
}
