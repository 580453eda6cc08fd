import { SlidersHorizontal } from 'lucide-preact'
import { admissionFields, OptionFields } from '../../contract/setup/switches.ts'
import { linkTo } from '../core/navigation/addresses.ts'
import { state } from '../core/person/state.ts'
import { SchoolOpt } from '../core/service/caches.ts'
import { useSubscription } from '../core/service/subscriptions.ts'
import { RecordForm } from '../kit/form/RecordForm.tsx'
import { saving } from '../kit/form/saving.ts'
import { Card, Page } from '../kit/Page.tsx'
import { Arrived } from '../kit/states.tsx'
import { optionsOf } from './application.ts'

const form = {
  schema: OptionFields,
  fields: admissionFields,
  submit: 'Update',
  ...saving,
}

/** When the school takes applications, for which classes, what it asks and what it tells. */
export default function AdmissionOption() {
  const schoolId = state.school!
  const subscription = useSubscription('schoolAdmitOpts', schoolId)
  const options = optionsOf(schoolId)
  return (
    <Page
      title="Admission Options"
      icon={SlidersHorizontal}
      actions={
        <a class="btn btn-soft" href={linkTo('/applyadmission/:id', schoolId)}>
          Admission page
        </a>
      }
    >
      <Card>
        <Arrived of={subscription}>
          {options ? (
            <RecordForm {...form} record={options} save={change => SchoolOpt.update(options._id, change)} />
          ) : (
            <RecordForm {...form} start={{ schoolId }} save={first => SchoolOpt.insert({ ...first, _id: schoolId })} />
          )}
        </Arrived>
      </Card>
    </Page>
  )
}
