/*
 * Draws one given record as a title, a body, a sharing badge and a line on who wrote it, for
 * lists, cards and dialogs alike. Content picks the body by `msgType`: an appreciation gets its
 * badge picture and plain text, anything else gets formatted text with files, and a review gets
 * its Verdict as well. GivenList lays out a whole list and badges a record only if it is internal
 * or not shown, while About puts the Sharing badge on whichever record it gets. Nothing here
 * fetches or keeps state, so callers pass in complete records.
 */
import { ThumbsDown, ThumbsUp } from 'lucide-preact'
import type { ComponentChildren } from 'preact'
import { formatDay } from '../../../contract/days.ts'
import { type Appraisal, isInternal } from '../../../contract/diary/appraisals.ts'
import { withId } from '../../../contract/words.ts'
import { aurl, formatcls } from '../../core/school/helpers.ts'
import { _ } from '../../core/texts/index.ts'
import { Badge } from '../../kit/Badge.tsx'
import { StoredFiles } from '../../kit/files/StoredFiles.tsx'
import { Html } from '../../kit/Html.tsx'
import { orPlaceholder } from '../../kit/Photo.tsx'
import { Stars } from '../../kit/Stars.tsx'

// What a review, an appreciation and an award are drawn with, wherever they show

export const BadgePicture = ({ of, class: size = 'size-14' }: { of: string | undefined; class?: string }) => (
  <img src={aurl(of)} alt="" class={`shrink-0 object-contain ${size}`} onError={orPlaceholder} />
)

/**
 * Two outcomes only: 'Positive' gives the green thumb up, and everything else, a missing status
 * included, gives the red thumb down. The spoken label follows the same rule by falling back to
 * 'Negative'.
 */
export function Thumb({ of: { status } }: { of: Pick<Appraisal, 'status'> }) {
  const [Icon, disc] = status === 'Positive' ? [ThumbsUp, 'bg-success'] : [ThumbsDown, 'bg-error']
  return (
    <span
      role="img"
      aria-label={status ?? 'Negative'}
      class={`grid size-9 shrink-0 place-items-center rounded-full text-white ${disc}`}
    >
      <Icon size={18} />
    </span>
  )
}

/**
 * Takes just the two fields it draws, so it works for any object that has a status and a rating.
 */
export const Verdict = ({ of }: { of: Pick<Appraisal, 'status' | 'rating'> }) => (
  <div class="flex items-center justify-between gap-2">
    <Thumb of={of} />
    <Stars of={of.rating} />
  </div>
)

/** Whether the family sees it. */
export function Sharing({ of }: { of: Appraisal }) {
  // Has to come before the look at `showHide`: an internal record gets this badge whatever that
  // flag holds.
  if (isInternal(of)) return <Badge tone="info">{_('clsReviewList_8', 'Internal Review')}</Badge>
  // Reviews and awards have their own text keys for the same two states, so the pair is chosen by
  // kind first and by state after.
  const [shown, notShown] =
    of.msgType === 'InternalDiary'
      ? [_('clsReviewList_9', '(Shown) '), _('clsReviewList_10', '(Not Shown)')]
      : [_('clsAwardList_6', 'Shown'), _('clsAwardList_7', 'Not Shown')]
  // Despite its name, a true `showHide` means shown. A record without the flag counts as not
  // shown.
  return of.showHide ? <Badge tone="good">{shown}</Badge> : <Badge tone="waiting">{notShown}</Badge>
}

/**
 * The first of the three that is neither null nor undefined wins, and the name of the kind is the
 * last resort. An award without `shortDesc`, `subject` and `badgeDesc` is therefore titled
 * 'Award'. These fallback names are fixed English, not looked up with `_`.
 */
export const titleOf = ({ shortDesc, subject, badgeDesc, msgType }: Appraisal) =>
  shortDesc ?? subject ?? badgeDesc ?? { InternalDiary: 'Review', Appreciation: 'Appreciation', Reco: 'Award' }[msgType]

/**
 * Also used by the edit panel for appreciations, which blanks the description beforehand, so each
 * part has to cope with a missing value.
 */
export function Content({ of }: { of: Appraisal }) {
  // An appreciation's description is put in as text, so markup in it would show literally. Points
  // are turned into a boolean first, because a bare 0 before `&&` would be drawn as "0"; with 0
  // points the line is left out.
  if (of.msgType === 'Appreciation')
    return (
      <div class="flex items-start justify-between gap-3">
        <div class="grid gap-1">
          {of.badgeDesc && <b class="font-medium">{of.badgeDesc}</b>}
          {of.description && <p>{of.description}</p>}
          {!!of.points && <p>{`${_('stdBadges_5', 'Points')}: ${of.points}`}</p>}
        </div>
        <BadgePicture of={of.badgeUrl} />
      </div>
    )
  // Awards and reviews share this branch, where the description goes through Html. Only a review
  // carries the thumb and stars.
  return (
    <>
      <Html of={of.description} />
      <StoredFiles files={of.attachFiles} />
      {of.msgType === 'InternalDiary' && <Verdict of={of} />}
    </>
  )
}

/**
 * What GivenList needs from a caller. Newest and Summary spread most of it from their own props or
 * tables, so a renamed field has to change there too.
 */
interface Listed {
  /**
   * Heads the section as an h2; the records below it use h3.
   */
  title: string
  /**
   * Drawn in the order given, so sorting and limiting are up to the caller.
   */
  of: Appraisal[]
  /**
   * Drawn only when `of` has no entries. It may be a component, which lets Newest put a loading
   * state here.
   */
  empty: ComponentChildren
  /** Stands beside the title. */
  action?: ComponentChildren
}

/** What a student was given of one kind. Only teachers get what isn't shown, and are told so. */
export const GivenList = ({ title, of, empty, action }: Listed) => (
  <section class="grid grid-cols-1 gap-2">
    <header class="flex items-center justify-between gap-2">
      <h2 class="font-semibold">{title}</h2>
      {action}
    </header>
    {!of.length && <div class="text-base-content/70 text-sm">{empty}</div>}
    {of.map(given => (
      <article
        key={given._id}
        aria-label={titleOf(given)}
        class="card-box wrap-anywhere grid grid-cols-1 gap-2 text-sm"
      >
        <header class="flex items-start justify-between gap-2">
          <h3 class="font-semibold text-base">{titleOf(given)}</h3>
          {isInternal(given) ? (
            <Badge tone="info">Note: Internal Review</Badge>
          ) : (
            !given.showHide && <Sharing of={given} />
          )}
        </header>
        <Content of={given} />
        <small class="text-base-content/70">
          {_('stdBadges_7', 'Created by')} {writersOf(given)} {formatcls(given.classId)} {_('stdBadges_8', 'on')}{' '}
          {formatDay(given.observationDate)}
        </small>
      </article>
    ))}
  </section>
)

/**
 * Names the author, and a second person only if someone else changed the record. A change by the
 * author adds nothing, since both ids are then equal; one by another person adds ", changed by"
 * and that name. Without `modiBy` the ids don't matter. It is declared below GivenList, which
 * works because it is called only when rendering.
 */
const writersOf = ({ creationBy, creationId, creationUId, modiBy, modiUId }: Appraisal) =>
  withId(creationBy, creationId) + (modiBy && modiUId !== creationUId ? `, changed by ${modiBy}` : '')

/** Whom it is about, and who wrote it when. */
export const About = ({ of }: { of: Appraisal }) => (
  <div class="grid justify-items-start gap-1 text-sm">
    <b class="text-base">{withId(of.studentName, of.stdId)}</b>
    <span class="text-base-content/70">
      {_('stdInternalOne_13', 'Observed Date')}: {formatDay(of.observationDate)} ·{' '}
      {_('stdInternalOne_14', 'Created By')}: {writersOf(of)}
    </span>
    <Sharing of={of} />
    <b>{titleOf(of)}</b>
  </div>
)
