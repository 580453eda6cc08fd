/*
 * Turns a medical event into labelled lines for the screens that show it. `lines` maps a name to a
 * function that makes a label and a value from the event; a screen passes the names it wants to
 * `EventLines`, which runs them in that order and hands the result to `Details`. `findings` and
 * `visit` are ready-made lists of such names.
 */
import type { MedicalEvent } from '../../../contract/health/events.ts'
import { withId, yesOrNo } from '../../../contract/words.ts'
import { ldatet } from '../../core/school/helpers.ts'
import { Details, type Line } from '../../kit/Details.tsx'
import { Html } from '../../kit/Html.tsx'

/**
 * Falsy parts drop out before the join, so " at " appears only between a writer and a time that
 * are both there. With a time alone the result is just the time.
 */
const signed = (name: string | undefined, id: string | undefined, at: Date | undefined) =>
  [withId(name, id), ldatet(at)].filter(Boolean).join(' at ')

/** All that can be told of an event. Each screen has its own choice of these. */
const lines = {
  student: e => ['Student:', withId(e.studentName, e.studentDId)],
  class: e => ['Class:', e.classDisplay],
  description: e => ['Description:', e.shortDesc],
  symptoms: e => ['Symptom Reported:', <Html of={e.firstReport} />],
  specialNeeds: e => ['Special Needs known:', e.specialNeed],
  reportedBy: e => ['Reported by:', signed(e.creationBy, e.creationId, e.createdDt)],
  reportedAt: e => ['Reported Date:', ldatet(e.createdDt)],
  modified: e => ['Last Modified By:', signed(e.modiBy, e.modiId, e.lastModiDt)],
  modifiedByAnyone: e => ['Last modified by:', signed(e.modiBy, e.modiId, e.lastModiDt)],
  modifiedByStaff: e => ['Last Modified by(staff):', signed(e.modiBy, e.modiId, e.lastModiDt)],

  checkIn: e => ['Checked in By:', signed(e.nurseName, e.nurseId, e.checkInTime)],
  company: e => ['Patient Accompanied with:', e.accompaniedBy],
  inCharge: e => ['Nurse incharge:', e.nurseInChargeName],
  diagnosis: e => ['Diagnosis:', <Html of={e.diagnosis} />],
  medicine: e => ['Medicine Given:', <Html of={e.medGiven} />],
  remarks: e => ['Remarks:', <Html of={e.remarks} />],
  followUp: e => ['Follow Up:', <Html of={e.followUp} />],
  // Either time is enough to produce the text, and " to " is then written even if the other is
  // missing. With neither, the value is falsy and no text is built.
  stay: e => ['Time spent in Infirmary:', (e.inTime || e.outTime) && `${ldatet(e.inTime)} to ${ldatet(e.outTime)}`],
  modifiedByNurse: e => ['Last modified by Nurse:', ldatet(e.modiDtNurse)],
  advice: e => ['Should need Doctor advice:', yesOrNo(e.isDrAdvice)],
  nurseRelease: e => ['Released by Nurse(this Record):', ldatet(e.relDtNurse)],
  // Yields undefined in place of a line if the nurse has not released the event, whereas
  // `nurseRelease` above gives its label in either case. The same pattern serves
  // `modifiedByDoctor`, `doctorRelease` and `parentRelease`.
  nurseReleaseIfAny: e => e.relDtNurse && ['Released by Nurse::', ldatet(e.relDtNurse)],

  doctor: e => ['Doctor:', withId(e.drName, e.drId)],
  doctorName: e => ['Doctor:', e.drName],
  report: e => ['Doctor Remarks & Observations:', <Html of={e.drReport} />],
  remark: e => ['Doctor Remark:', <Html of={e.drReport} />],
  modifiedByDoctor: e => e.modiDtDr && ['Last modified by Doctor:', ldatet(e.modiDtDr)],
  doctorRelease: e => e.relDtDr && ['Released by Doctor(this Record):', ldatet(e.relDtDr)],
  parentRelease: e => e.relToParentDt && ['Released to Parent(this Record):', ldatet(e.relToParentDt)],
} satisfies Record<string, (event: MedicalEvent) => Line | undefined>

/**
 * `satisfies` checks the functions but keeps the exact keys, so this is a union of the names above
 * and a misspelt name in a screen fails to compile.
 */
type Name = keyof typeof lines

export const findings: Name[] = ['inCharge', 'diagnosis', 'medicine', 'remarks', 'followUp']
/**
 * Spreads `findings` in the middle, so a name added there also turns up in the lists that use
 * `visit`. The order of the names is the order on the screen.
 */
export const visit: Name[] = ['checkIn', 'company', ...findings, 'stay', 'modifiedByNurse']

/**
 * The line and space above a section are left out for the first child, so sections can be stacked
 * without separators between them.
 */
export const EventLines = ({ of, title, names }: { of: MedicalEvent; title?: string; names: Name[] }) => (
  <section class="not-first:border-base-300 not-first:border-t not-first:pt-3">
    {title && <h2 class="mb-2 font-semibold">{title}</h2>}
    <Details of={names.map(name => lines[name](of))} />
  </section>
)
