/*
 * Shows the long descriptions of a class, one card for each that is filled in, and then its fees.
 * The link to enroll is passed into ClassFees and exists only where the school has the enrolment
 * feature.
 */
import type { Classyear } from '../../contract/classes/classyear.ts'
import { shows } from '../core/school/features.ts'
import { useSubscription } from '../core/service/subscriptions.ts'
import { ClassFees } from '../fees/index.ts'
import { Html } from '../kit/Html.tsx'
import { Card } from '../kit/Page.tsx'

/**
 * The order here is the order of the cards. "as const" keeps the field names as literal types,
 * without which of[field] wouldn't type-check against Classyear.
 */
const descriptions = [
  ['Class Description:', 'classDescriptionLong'],
  ['Class/Course Content:', 'content'],
  ['Who should attend?', 'whoShouldAttend'],
  ['Class Head/Directors:', 'pgmDir'],
] as const

/** What a class says of itself, and what it costs. */
export function ClsFeeInfo({ of }: { of: Classyear }) {
  useSubscription('feetemplate')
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
      <ClassFees of={of}>
        {shows('enrolment') && (
          <div class="mt-2 text-right">
            <a class="btn btn-soft" href="/enrollreq">
              Enroll
            </a>
          </div>
        )}
      </ClassFees>
    </>
  )
}
