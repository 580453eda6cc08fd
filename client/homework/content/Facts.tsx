/*
 * Turns the fields of homework and assessments into labelled lines, and shows the texts and files
 * that people have added. Gaps are handled here, so callers can pass optional fields as they are:
 * an empty topic or date reads "NA", a missing submit date gets a dot of its own, and empty texts
 * or attachments render nothing.
 */
import type { ComponentChildren } from 'preact'
import { formatDay } from '../../../contract/days.ts'
import type { StoredFile } from '../../../contract/fields.ts'
import { type Assigned, isPastDue, type Topic } from '../../../contract/homework/content.ts'
import { openLinkRule } from '../../core/navigation/links.ts'
import { _ } from '../../core/texts/index.ts'
import type { Line } from '../../kit/Details.tsx'
import { Dot } from '../../kit/Dot.tsx'
import { StoredFiles } from '../../kit/files/StoredFiles.tsx'
import { filesIn } from '../../kit/files/stored.ts'
import { Html } from '../../kit/Html.tsx'

/**
 * `||` and not `??`, so that an empty string reads "NA" as well.
 */
const orNA = (value: string | undefined) => value || _('clsHomeWorkStdDisp_11', 'NA')

export const topicLines = (item: Topic): Line[] => [
  [_('clsHomeWorkStdDisp_1', 'Subject'), item.subject],
  [_('clsHomeWorkStdDisp_2', 'Lesson/Topic'), orNA(item.lesson)],
  [_('clsHomeWorkStdDisp_3', 'Subtopic'), orNA(item.subtopic)],
  [_('clsHomeWorkStdDisp_4', 'Keyareas'), orNA(item.keywords)],
  [_('clsHomeWorkStdDisp_5', 'Type'), item.docType],
]

/**
 * Typed as a pair and not as a plain list, so a caller can take the given or the due line by its
 * position.
 */
export const dateLines = ({ relDt, submitDt }: Assigned): [given: Line, due: Line] => [
  [_('clsHomeWorkStdDisp_10', 'Given on'), orNA(formatDay(relDt))],
  [_('clsHomeWorkStdDisp_12', 'To be Submitted by'), orNA(formatDay(submitDt))],
]

/** `more` follows a yes. */
export const shownLine = ({ show }: Assigned, more = ''): Line => [
  _('clsHomeWorkList_12', 'Shown to Student'),
  <Dot key="shown" colour={show ? 'green' : 'red'}>
    {show ? _('clsHomeWorkList_9', 'Yes') + more : _('clsHomeWorkList_11', 'No')}
  </Dot>,
]

/**
 * Orange without a submit date, red once that is past, green otherwise.
 */
export function DueDot({ of }: { of: Assigned }) {
  // Has to come first: without a date the item would otherwise be labelled "Over" or "Open".
  if (!of.submitDt) return <Dot colour="orange">No date</Dot>
  return isPastDue(of) ? <Dot colour="red">Over</Dot> : <Dot colour="green">Open</Dot>
}

/**
 * Made once for the module and shared by every Written.
 */
const openLinks = openLinkRule({ leave: ['#', '#a', '/'], meetings: true })

/** What a teacher or a student has written. */
export const Written = ({ of, class: look }: { of: string | undefined; class?: string }) =>
  of ? <Html of={of} class={look} onClick={openLinks} /> : null

interface Props {
  /** Stands over the single files. */
  note: ComponentChildren
  /**
   * Gaps are allowed, so optional fields can be listed without a check.
   */
  of: (string | undefined)[]
  more?: StoredFile[]
}

/**
 * Files in `of` are listed one by one under the note; those in `more` form one list and don't
 * bring up the note by themselves.
 */
export function Attachments({ note, of, more = [] }: Props) {
  // Drops undefined and empty addresses: `[undefined, '', 'a.pdf']` leaves one file.
  const single = of.filter(address => !!address)
  // With no files of either kind nothing is rendered, not even an empty grid that would take up a
  // gap in the card.
  if (!single.length && !more.length) return null
  return (
    <div class="grid grid-cols-1 gap-1">
      {single.length > 0 && <p class="text-base-content/70 text-sm italic">{note}</p>}
      {/* Each by itself: phones give all their photos the same name. */}
      {single.map(address => (
        <StoredFiles key={address} files={filesIn(address)} />
      ))}
      <StoredFiles files={more} />
    </div>
  )
}
