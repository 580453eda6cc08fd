import type { Classyear } from '../../contract/setup/classyear.ts'
import { FeeTemplate } from '../core/caches.ts'
import { chekms } from '../core/helpers.ts'
import { useSubscription } from '../core/subscriptions.ts'
import { FeeSchedule } from '../fees/index.ts'
import { Html } from '../kit/Html.tsx'
import { Card } from '../kit/Page.tsx'

const descriptions = [
  ['Class Description:', 'classDescriptionLong'],
  ['Class/Course Content:', 'content'],
  ['Who should attend?', 'whoShouldAttend'],
  ['Class Head/Directors:', 'pgmDir'],
] as const

/** What a class says of itself, and what it costs. */
export function ClsFeeInfo({ of }: { of: Classyear }) {
  useSubscription('feetemplate')
  const templates = of.feeTemplate?.flatMap(code => FeeTemplate.findOne({ schoolID: of.schoolID, code }) ?? [])
  return (
    <>
      {descriptions.map(
        ([title, field]) =>
          of[field] && (
            <Card key={field} title={title}>
              <Html of={of[field]} />
            </Card>
          ),
      )}
      {templates?.map(template => (
        <FeeSchedule key={template._id} of={template}>
          {chekms('enroll') && (
            <div class="mt-2 text-right">
              <a class="btn btn-soft" href="/enrollreq">
                Enroll
              </a>
            </div>
          )}
        </FeeSchedule>
      ))}
    </>
  )
}
