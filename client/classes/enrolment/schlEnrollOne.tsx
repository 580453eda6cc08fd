import { ClipboardPen } from 'lucide-preact'
import { state } from '../../core/person/state.ts'
import { headingOf } from '../../core/school/classInContext.ts'
import { Classyear } from '../../core/service/caches.ts'
import { useSubscription } from '../../core/service/subscriptions.ts'
import { ClassFees } from '../../fees/index.ts'
import { Details, Texts } from '../../kit/Details.tsx'
import { Html } from '../../kit/Html.tsx'
import { Card, Page } from '../../kit/Page.tsx'
import { Missing } from '../../kit/states.tsx'
import { Enrol } from './Enrol.tsx'

/** One class that is open for enrolment, with what it costs. */
export default function SchlEnrollOne() {
  const asked = useSubscription('enrolloptOne', state.record)
  const of = Classyear.find({ _id: state.record ?? '', enroll: true })[0]
  if (!of)
    return (
      <Page title="Details!" icon={ClipboardPen}>
        <Missing of={asked}>Select</Missing>
      </Page>
    )
  const about = of.classDescriptionLong ?? of.classDescription
  return (
    <Page title="Details!" icon={ClipboardPen}>
      <Card title={headingOf(of)}>
        <div class="grid gap-4">
          <Details
            of={[
              ['ID: ', of._id],
              ['Type: ', of.typeOfClass],
              ['Class Summary: ', of.classDescription],
              ['Year: ', of.year],
            ]}
          />
          <Texts
            of={[
              ['Class Description:', about && <Html of={about} />],
              ['Who should attend', of.whoShouldAttend && <Html of={of.whoShouldAttend} />],
            ]}
          />
          <Enrol into={of} />
        </div>
      </Card>
      <ClassFees key={of._id} of={of} />
    </Page>
  )
}
