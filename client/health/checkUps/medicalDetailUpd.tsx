/*
 * Changes the findings of an existing check-up, which `checkUp` looks up by `id`. Its origin
 * stands above the form as plain details, because the form offers just the fields in `findings`.
 * What the form hands to `save` goes out as an update of that record's `_id`; without a record,
 * `Missing` takes the place of both.
 */
import { CheckUpSchema } from '../../../contract/health/records.ts'
import { StudentOther } from '../../core/service/caches.ts'
import { useSubscription } from '../../core/service/subscriptions.ts'
import { _ } from '../../core/texts/index.ts'
import { Details } from '../../kit/Details.tsx'
import { RecordForm } from '../../kit/form/RecordForm.tsx'
import { Card, Page } from '../../kit/Page.tsx'
import { Missing } from '../../kit/states.tsx'
import { checkUp, findings, originOf, said } from './Findings.tsx'

export default function MedicalDetailUpd({ id }: { id: string }) {
  const asked = useSubscription('studentotherS', id)
  const record = checkUp(id)
  return (
    <Page title={_('MedicalDetail_1', 'Medical Review for Student')}>
      {record ? (
        <>
          <Details of={originOf(record)} />
          <Card>
            <RecordForm
              schema={CheckUpSchema}
              fields={findings}
              record={record}
              save={change => StudentOther.update(record._id, change)}
              submit="Update"
              {...said}
            />
          </Card>
        </>
      ) : (
        <Missing of={asked} />
      )}
    </Page>
  )
}
