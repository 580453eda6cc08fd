/*
 * Lists the class work of the class in context as cards and supplies the status badge that the
 * detail page uses too. WorkCards subscribes, reads the cache and renders; WorkList sets the same
 * cards in a ContentList with its title, actions and further views. The pages that use them choose
 * by teaching what is listed, and by pageOf where a card leads.
 */
import { Presentation } from 'lucide-preact'
import type { ComponentChildren } from 'preact'
import { dayAt } from '../../../contract/days.ts'
import { active, closed, draft, type Classwork as Work } from '../../../contract/homework/classwork.ts'
import { go } from '../../core/navigation/router.ts'
import { state } from '../../core/person/state.ts'
import { ldate } from '../../core/school/helpers.ts'
import { Classwork } from '../../core/service/caches.ts'
import { useSubscription } from '../../core/service/subscriptions.ts'
import { _ } from '../../core/texts/index.ts'
import { Badge } from '../../kit/Badge.tsx'
import { Cards, RecordCard } from '../../kit/Cards.tsx'
import { Details } from '../../kit/Details.tsx'
import { ContentList, Goto } from '../content/ContentList.tsx'
import { isForOwn, ownStudent } from '../content/classes.ts'

/**
 * Draft, active and closed have a badge each; whatever else the status holds falls through to the
 * last line and is shown as deleted. A new status therefore needs a line above it.
 */
export function Status({ of: { status } }: { of: Work }) {
  if (status === draft) return <Badge tone="waiting">{_('clsWorklist_6', 'Status: Draft')}</Badge>
  if (status === active) return <Badge tone="good">{_('clsWorklist_7', 'Status: Active')}</Badge>
  if (status === closed) return <Badge>{_('clsWorklist_8', 'Status: Closed')}</Badge>
  return <Badge tone="bad">{_('clsWorklist_9', 'Status: Delete')}</Badge>
}

/**
 * Passed on whole by WorkList, so the cards and the surrounding list agree on both settings.
 */
interface Props {
  /** With drafts, and all that the cards say. */
  teaching?: boolean
  /** Where one of them opens. */
  pageOf: (id: string) => string
}

/**
 * Skips missing parts together with their dash: a subject A without a lesson gives "A", not "A -
 * ". With nothing at all the result is an empty string, and the empty:hidden class removes the
 * paragraph.
 */
const joined = (...parts: (string | undefined)[]) => parts.filter(Boolean).join(' - ')

/** The class work of the class in context, the newest first. */
export function WorkCards({ teaching, pageOf }: Props) {
  // The flag chooses the subscription here and the conditions of the query below; both have to
  // change together.
  const asked = useSubscription(teaching ? 'classwork' : 'classworkstd', state.class)
  // Comments and responses lie in the same collection and carry the id of their work, so parentId:
  // null keeps them out of the list. Those who don't teach get active and closed work only, and of
  // that just what isForOwn accepts. It is given a day, so the submission date is converted by
  // dayAt first.
  const works = Classwork.find(
    { classID: state.class ?? '', parentId: null, ...(!teaching && { status: { $in: [active, closed] } }) },
    { sort: { creationDate: -1 } },
  ).filter(work => teaching || isForOwn(work, dayAt(work.submissionDate)))
  return (
    <Cards of={works} asked={asked}>
      {work => (
        <RecordCard
          title={work.workTitle}
          status={<Status of={work} />}
          actions={<Goto to={work.workTitle} onClick={() => go(pageOf(work._id))} />}
        >
          <p class="empty:hidden">{joined(work.subject, work.lesson)}</p>
          {teaching && <p class="text-base-content/70 empty:hidden">{joined(work.subtopic, work.keywords)}</p>}
          <Details
            of={[
              [_('clsWorklist_4', 'Created on'), ldate(work.creationDate)],
              [_('clsWorklist_5', 'to be done by'), ldate(work.submissionDate)],
            ]}
          />
        </RecordCard>
      )}
    </Cards>
  )
}

/**
 * Actions are taken out and the remaining props go to the cards as they are. A student is named
 * only when nobody is teaching, and entries of the other views open through the same pageOf as the
 * cards.
 */
export const WorkList = ({ actions, ...cards }: Props & { actions?: ComponentChildren }) => (
  <ContentList
    title={_('clsWorklistStd_1', 'Vazidudez materials')}
    icon={Presentation}
    actions={actions}
    views="getFlipRepo"
    progress
    student={cards.teaching ? undefined : ownStudent()?.id}
    onOpen={id => go(cards.pageOf(id))}
  >
    <WorkCards {...cards} />
  </ContentList>
)
