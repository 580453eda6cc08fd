/*
 * Lists the classes and groups that are marked for enrolment, not hidden and not finished by the
 * school's current year. The page subscribes first, then reads the matching records from the
 * client cache and draws a card for each. Every card also gets the whole list, because its heading
 * is worded with the other offers in view. With no match, the subscription is handed to the
 * fallback instead.
 */
import { ClipboardPen } from 'lucide-preact'
import { type Classyear as ClassRecord, isFinished } from '../../../contract/classes/classyear.ts'
import { withYear } from '../../../contract/classes/years.ts'
import { formatDay } from '../../../contract/days.ts'
import { linkTo } from '../../core/navigation/addresses.ts'
import { school } from '../../core/person/session.ts'
import { state } from '../../core/person/state.ts'
import { headingOf } from '../../core/school/classInContext.ts'
import { Classyear } from '../../core/service/caches.ts'
import { useSubscription } from '../../core/service/subscriptions.ts'
import { _ } from '../../core/texts/index.ts'
import { Page } from '../../kit/Page.tsx'
import { Missing } from '../../kit/states.tsx'

/** The classes and groups that are open for enrolment. */
export default function SchlEnroll() {
  const asked = useSubscription('enrollopt')
  const running = school()?.currYear
  // Only an explicit true hides a class: `$ne: true` also matches records that have no hideClass.
  // The finished ones are dropped afterwards, since that depends on the running year and not on a
  // stored field.
  const open = Classyear.find({ enroll: true, hideClass: { $ne: true } }).filter(each => !isFinished(each, running))
  return (
    <Page title={_('schlEnroll_1', 'Enrollment Options')} icon={ClipboardPen}>
      {open.length ? (
        <ul class="grid gap-3">
          {open.map(of => (
            <Offer key={of._id} of={of} among={open} />
          ))}
        </ul>
      ) : (
        <Missing of={asked}>{_('schlEnroll_6', 'No Options for Enrollment')}</Missing>
      )}
    </Page>
  )
}

function Offer({ of, among }: { of: ClassRecord; among: ClassRecord[] }) {
  // Label and value pairs for the line under the heading. A class without a seat count shows 0
  // filled, while maxSeats has no such fallback and leaves its value blank.
  const facts = [
    [_('schlEnroll_2', 'Enrollment open from'), formatDay(of.enrollStDt)],
    [_('schlEnroll_3', 'to'), formatDay(of.enrollEnDt)],
    [_('schlEnroll_4', 'Max Seats'), of.maxSeats],
    [_('schlEnroll_5', 'Filled'), of.currFilledSeat ?? 0],
  ] as const
  const isChosen = of._id === state.record
  return (
    <li>
      <a
        class={`card-box grid gap-1 text-sm ${isChosen ? 'ring-2 ring-primary' : ''}`}
        href={linkTo('/enrollreqOne/:id', of._id)}
        aria-current={isChosen}
      >
        <b class="font-semibold text-base">{withYear(headingOf(of), of, among)}</b>
        <span class="flex flex-wrap gap-x-2 text-base-content/70">
          {facts.map(([label, value]) => (
            <span key={label}>
              {label}: {value}
            </span>
          ))}
        </span>
        {of.classDescription}
      </a>
    </li>
  )
}
