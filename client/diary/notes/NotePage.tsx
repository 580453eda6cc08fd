/*
 * Shows one review or award in full, found by its id. NotePage subscribes to the record and reads
 * it from the StudentOther cache; NoteCard draws it once it is there, and Missing gets the
 * subscription until then. Which details and attachments appear depends on `msgType`, which tells
 * the two note types apart.
 */
import type { LucideIcon } from 'lucide-preact'
import { formatDay } from '../../../contract/days.ts'
import { go } from '../../core/navigation/router.ts'
import { allowed } from '../../core/person/session.ts'
import { state } from '../../core/person/state.ts'
import { ldate } from '../../core/school/helpers.ts'
import { StudentOther } from '../../core/service/caches.ts'
import { useSubscription } from '../../core/service/subscriptions.ts'
import { _ } from '../../core/texts/index.ts'
import { ActionButton } from '../../kit/ActionButton.tsx'
import { Details } from '../../kit/Details.tsx'
import { Html } from '../../kit/Html.tsx'
import { Page } from '../../kit/Page.tsx'
import { Missing } from '../../kit/states.tsx'
import { Attachments } from '../../messages/index.ts'
import { AttachedFiles, type Note } from './NoteParts.tsx'

/**
 * The page components fix the kind and its looks; the record usually comes from the context.
 */
interface Props {
  /**
   * Part of the query as well as of the look.
   */
  of: Note['msgType']
  icon: LucideIcon
  /** Stands above a note that has no title. */
  title: string
  /**
   * Falls back to `state.record`, read at each render, so the page follows the record in context
   * unless an id is passed.
   */
  record?: string
}

/** A review or an award in full. */
export function NotePage({ of: msgType, icon, title, record = state.record }: Props) {
  // Runs before the cache is read and whether or not the note is already there, as a hook must.
  const asked = useSubscription('studentotherS', record)
  // Both conditions have to hold: an award's id opened on the review page finds nothing and ends
  // in the missing state.
  const note = StudentOther.findOne({ _id: record, msgType })
  return (
    <Page title={note?.msgSubject ?? title} icon={icon}>
      {note ? <NoteCard of={note} /> : <Missing of={asked} />}
    </Page>
  )
}

/**
 * The checks on `msgType` also narrow the union, which is what permits reading `targetDate` or
 * `apprType`. Creator and sender are joined without gaps: "Office" and "Head" give "Office -
 * Head", and "Office" alone stays as it is. The two kinds keep their attachment in different
 * fields, and stored files belong to reviews. Deleting is offered to an admin and leads to the
 * start page, since the record shown is then gone.
 */
const NoteCard = ({ of }: { of: Note }) => (
  <div class="card-box grid grid-cols-1 gap-3">
    <Details
      sparse
      of={[
        [_('stdShowreview_0', 'Student ID'), of.studentID],
        [_('stdShowreview_1', 'Date Created'), ldate(of.creationDate)],
        [_('stdShowreview_2', 'Created by'), [of.creationBy, of.msgFrom].filter(Boolean).join(' - ')],
        of.msgType === 'Reco' && [_('stdAchievements_6', 'Awarded on'), formatDay(of.targetDate)],
        of.msgType === 'Reco' && [_('stdAchievements_7', 'Category'), of.apprType],
      ]}
    />
    <Html of={of.message} />
    <Attachments of={{ attachURL: of.msgType === 'Reco' ? of.attachURL : of.attachl }} />
    {of.msgType === 'Review' && <AttachedFiles of={of.attachFiles} />}
    {allowed(['admin']) && (
      <ActionButton
        look="error"
        class="justify-self-start"
        label={_('stdShowreview_6', 'Delete')}
        run={() => StudentOther.remove(of._id)}
        after={() => go('/')}
      />
    )}
  </div>
)
