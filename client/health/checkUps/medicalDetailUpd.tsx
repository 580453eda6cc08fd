import { useSubscription } from '../../core/service/subscriptions.ts'
import { _ } from '../../core/texts/index.ts'
import { Details } from '../../kit/Details.tsx'
import { Page } from '../../kit/Page.tsx'
import { Missing } from '../../kit/states.tsx'
import { ChangeCheckUp } from './CheckUpForms.tsx'
import { checkUp, originOf } from './Findings.tsx'

export default function MedicalDetailUpd({ id }: { id: string }) {
  const asked = useSubscription('studentotherS', id)
  const record = checkUp(id)
  return (
    <Page title={_('MedicalDetail_1', 'Medical Review for Student')}>
      {record ? (
        <>
          <Details of={originOf(record)} />
          <ChangeCheckUp of={record} />
        </>
      ) : (
        <Missing of={asked} />
      )}
    </Page>
  )
}
