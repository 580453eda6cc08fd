/*
 * Holds the small parts that the lists of medical events share: the name of an event, the lines on
 * its writers and special need, a button that opens it, a titled section and the sort order. The
 * parts take the event as `of` and keep no state of their own. `Open` passes the event's `_id` on
 * as `record` in the address, next to the path given as `at`.
 */
import { ExternalLink } from 'lucide-preact'
import type { ComponentChildren } from 'preact'
import type { MedicalEvent } from '../../../contract/health/events.ts'
import { isNeed } from '../../../contract/health/needs.ts'
import { withId } from '../../../contract/words.ts'
import { linkTo } from '../../core/navigation/addresses.ts'
import { go } from '../../core/navigation/router.ts'
import { ldate } from '../../core/school/helpers.ts'
import { _ } from '../../core/texts/index.ts'
import { type Face, FaceButton } from '../../kit/ActionButton.tsx'

/** A child may have several. */
export const nameOf = ({ studentName, studentDId, shortDesc }: MedicalEvent) =>
  [withId(studentName, studentDId), shortDesc].filter(Boolean).join(', ')

/** Who has made an event and who has changed it last. */
export const Writers = ({ of, created, at }: { of: MedicalEvent; created: string; at: string }) => (
  <div class="text-base-content/70 text-xs leading-relaxed">
    <p>
      <b>{_('infirmIns_8', 'Created by')}:</b> {withId(of.creationBy, of.creationId)} {at} {created}
    </p>
    <p>
      <b>{_('infirmIns_9', 'Last Modified By')}:</b> {withId(of.modiBy, of.modiId)} {at} {ldate(of.lastModiDt)}
    </p>
  </div>
)

/**
 * "None" stands in just for an undefined need; an empty text stays empty. What `isNeed` accepts is
 * set in bold error colour, other texts stay plain.
 */
export const SpecialNeed = ({ of: { specialNeed = 'None' } }: { of: MedicalEvent }) => (
  <p>
    {_('infirmIns_6', 'Special Need')}: {isNeed(specialNeed) ? <b class="text-error">{specialNeed}</b> : specialNeed}
  </p>
)

/** Leads to a page about this event. */
export const Open = ({ of, at, ...face }: { of: MedicalEvent; at: string } & Face) => (
  <FaceButton icon={ExternalLink} look="ghost" {...face} onClick={() => go(linkTo(at, { record: of._id }))} />
)

/**
 * The title is used twice, as the visible heading and as the `aria-label` that names the region
 * for screen readers.
 */
export const Section = ({ title, children }: { title: string; children: ComponentChildren }) => (
  <section class="grid grid-cols-1 gap-2" aria-label={title}>
    <h2 class="font-medium text-base-content/70 text-sm">{title}</h2>
    {children}
  </section>
)

/**
 * Sorts by the last change and not by creation, so an old event changed today comes before a new
 * one from yesterday. `as const` keeps -1 a literal type instead of widening it to number.
 */
export const newestFirst = { sort: { lastModiDt: -1 } } as const
