/*
 * Renders small pieces for the admissions pages. They keep no state and call no server: what they
 * show follows from their props, with addresses and days formatted by shared helpers.
 */
import { DoorClosed, ExternalLink } from 'lucide-preact'
import type { Application, Status } from '../../contract/admissions/application.ts'
import { formatDay } from '../../contract/days.ts'
import type { SchoolOpt } from '../../contract/setup/switches.ts'
import { Badge, type Tone } from '../kit/Badge.tsx'
import { addressOf } from './application.ts'

/**
 * Partial on purpose of the fallback in `StatusBadge`: `Rejected` gives 'bad', while a status
 * without an entry gets 'info', so a new status shows up without a change here.
 */
const tones: Partial<Record<Status, Tone>> = {
  Draft: 'waiting',
  'Payments Successful': 'good',
  'Admitted Successfully': 'good',
  Rejected: 'bad',
  Withdrawn: 'plain',
}

export const StatusBadge = ({ of }: { of: Status }) => <Badge tone={tones[of] ?? 'info'}>{of}</Badge>

/**
 * The link holds just an icon, so `aria-label` gives it a name for screen readers, with the number
 * that tells one row's link from another's.
 */
export const ViewLink = ({ applicationID, _id }: Pick<Application, 'applicationID' | '_id'>) => (
  <a
    class="btn btn-ghost btn-square text-primary"
    href={addressOf(applicationID, _id)}
    aria-label={`View ${applicationID}`}
  >
    <ExternalLink size={20} />
  </a>
)

export const Closed = () => (
  <section class="grid justify-items-center gap-2 px-3 py-16 text-center">
    <DoorClosed size={36} class="text-primary" />
    <h1 class="font-semibold text-lg">Admissions are closed </h1>
    <p class="text-base-content/70">It looks like you landed on this page by mistake.</p>
  </section>
)

/** The last day on which a family can submit, where the school has set one. */
export const SubmitBy = ({ of }: { of: Pick<SchoolOpt, 'admitEnd'> | undefined }) =>
  of?.admitEnd && (
    <p>
      Applications have to be submitted by <b>{formatDay(of.admitEnd)}</b>.
    </p>
  )
