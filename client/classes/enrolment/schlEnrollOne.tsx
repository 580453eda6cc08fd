/*
 * Shows the class whose id is the record in context, with its dates and descriptions, the
 * enrolment control and its fees. The id goes to the subscription and to the cache lookup alike,
 * so both must come from the same state. Until a match is there, the page stops at a placeholder
 * that is given the subscription.
 */
import { ClipboardPen } from 'lucide-preact'
import { formatDay } from '../../../contract/days.ts'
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
  // The id alone is not enough: a record that is in the cache but no longer has enroll set is not
  // found here, and the page treats it as absent.
  const aClass = Classyear.find({ _id: state.record ?? '', enroll: true })[0]
  if (!aClass)
    return (
      <Page title="Details!" icon={ClipboardPen}>
        <Missing of={asked}>Select</Missing>
      </Page>
    )
  // Falls back to the short description only where the long one is null or undefined, not where it
  // is empty.
  const about = aClass.classDescriptionLong ?? aClass.classDescription
  return (
    <Page title="Details!" icon={ClipboardPen}>
      <Card title={headingOf(aClass)}>
        <div class="grid gap-4">
          <Details
            of={[
              ['ID: ', aClass._id],
              ['Type: ', aClass.typeOfClass],
              ['Class Summary: ', aClass.classDescription],
              ['Year: ', aClass.year],
              aClass.validStDt && ['Valid from: ', formatDay(aClass.validStDt)],
              aClass.validEnDt && ['Valid to: ', formatDay(aClass.validEnDt)],
            ]}
          />
          <Texts
            of={[
              ['Class Description:', about && <Html of={about} />],
              ['Who should attend', aClass.whoShouldAttend && <Html of={aClass.whoShouldAttend} />],
            ]}
          />
          <Enrol into={aClass} />
        </div>
      </Card>
      <ClassFees of={aClass} />
    </Page>
  )
}
