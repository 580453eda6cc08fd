/*
 * Hands a medical event on to its next holder, after a warning that the user has to confirm.
 * `releases` gives, for the role in `by`, the warning and the server call; `Release` passes both
 * to an `ActionButton`. The parents are excluded from the table by its type, since nobody comes
 * after them.
 */
import { CircleArrowRight } from 'lucide-preact'
import { type Holder, holderOf, type MedicalEvent } from '../../../contract/health/events.ts'
import { signing } from '../../core/person/own.ts'
import { call } from '../../core/service/connection.ts'
import { asking } from '../../core/work/actions.ts'
import { ActionButton, type Face } from '../../kit/ActionButton.tsx'

/**
 * The warning is worked out when the button is drawn, but `send` stays a function, so the call and
 * its signature are made when the button runs it.
 */
type Releasing = (event: MedicalEvent) => [warning: string, send: () => Promise<string>]

/** An event that the administrator has sent back passes over those who have released it already. */
const releases: Record<Exclude<Holder, 'parents'>, Releasing> = {
  // `holderOf` is asked about a copy with `relByTeach` already set, so the warning tells where the
  // event would go after the release, and the event itself stays untouched. If the copy is in the
  // hands of the nurse, the text speaks of the infirmary; otherwise it speaks of the admin.
  teacher: event => [
    holderOf({ ...event, relByTeach: true }) === 'nurse'
      ? 'This will send this record to Infirmary/Nurse. Please take the patient to Infirmary!'
      : 'This will release it to the admin, who sends it on to the parents. Please make sure you are following the school Policy!',
    () => call('infirmSendNurse', event._id, ...signing(), event.needToSeeDr),
  ],
  // Works as for the teacher, with `relByNurse` set on the copy: "doctor" as the next holder gives
  // the first text, anything else the second. The nurse's `isDrAdvice` goes along with the call.
  nurse: event => [
    holderOf({ ...event, relByNurse: true }) === 'doctor'
      ? 'This will send this record to Doctor for his/her advice.'
      : 'You have chosen not to send the patient to Doctor. This will release it to the admin for further action!',
    () => call('infirmSentByNurse', event._id, ...signing(), event.isDrAdvice),
  ],
  doctor: ({ _id }) => [
    'Please make sure this record is complete as edit is not possible after this.',
    () => call('infirmSentByDr', _id, ...signing()),
  ],
  admin: ({ _id }) => [
    'Please make sure this record is complete. This will release the record to parent.',
    () => call('infirmSendToParent', _id, ...signing()),
  ],
}

/** Hands an event on to the next in line. */
export function Release({ of, by, ...face }: { of: MedicalEvent; by: keyof typeof releases } & Face) {
  // `face` is spread last on the button below, so a caller can replace the icon, the look or the
  // class given there.
  const [warning, send] = releases[by](of)
  return (
    <ActionButton
      icon={CircleArrowRight}
      look="ghost"
      class="text-primary"
      sends={[of._id]}
      settles
      ask={asking.sure(warning)}
      run={send}
      done={told => `Record has been sent. ${told}`}
      {...face}
    />
  )
}
