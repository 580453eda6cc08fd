/*
 * Draws the top of a message: photo, subject, audience, dates and whether comments are allowed.
 * MessageHead lays these out and leaves the wording to small helpers: marks puts something before
 * the subject, audienceOf builds the sentence about who it is for, and CommentStatus speaks of
 * comments. calledIn gives the message a name in plain text for lists and labels, and shares its
 * words for homework and lessons with the heading through kinds.
 */
import { type LucideIcon, MessageCircle, MessageCircleOff, TriangleAlert, Users } from 'lucide-preact'
import type { ComponentChildren } from 'preact'
import { formatDay } from '../../contract/days.ts'
import { namedOrCounted, recipientsIn } from '../../contract/messages/audiences.ts'
import { mayComment } from '../../contract/messages/comments.ts'
import type { Message } from '../../contract/messages/message.ts'
import { acting } from '../core/person/acting.ts'
import { school } from '../core/person/session.ts'
import { ldate, ldatet } from '../core/school/helpers.ts'
import { _ } from '../core/texts/index.ts'
import { Photo } from '../kit/Photo.tsx'

const clap = () => <img src="/clap.png" alt="" class="mr-1.5 inline size-6" />

/**
 * Functions rather than strings, so that the text is looked up when a message is drawn and not
 * once when the module loads. Kinds that aren't listed are called by their subject, or else by
 * their SMS text.
 */
const kinds: Record<string, () => string> = {
  HomeWork: () => _('msghead_7', 'Homework'),
  TodayInClass: () => _('msghead_8', 'Today in Class'),
}

/** Tells it from the others of its list: there is homework of each subject every day. */
export const calledIn = ({ msgType = '', msgSubject, sms, targetDate, creationDate }: Message) =>
  kinds[msgType]
    ? `${kinds[msgType]()}: ${msgSubject}, ${targetDate ? formatDay(targetDate) : ldate(creationDate)}`
    : msgSubject || sms

/** What stands before the subject of some kinds. */
const marks: Record<string, () => ComponentChildren> = {
  Badge: clap,
  Reco: clap,
  // Takes its word from kinds, so that the heading and the name from calledIn agree.
  HomeWork: () => (
    <>
      <TriangleAlert size={18} class="mr-1 inline text-error" aria-hidden="true" />
      {kinds.HomeWork!()}:{' '}
    </>
  ),
  TodayInClass: () => `${kinds.TodayInClass!()}: `,
}

/**
 * Admin and Mgmt are settled first with a sentence of their own. The other audiences need an entry
 * in recipientsIn, and without one nothing is said about the audience.
 */
function audienceOf(message: Message) {
  // The empty defaults keep the word "undefined" out of the sentences below when an old or partial
  // record lacks a name.
  const { msgFor = '', msgFor1, creationBy = '', msgFrom = '' } = message
  if (msgFor === 'Admin') return `${_('msghead_1', 'Message for School')} by ${creationBy} ${msgFrom}`
  if (msgFor === 'Mgmt') return `${_('msghead_5', 'Message for School Management')} by ${creationBy} ${msgFrom}`
  // Gives the field of the message that holds the recipients, such as msgClass. The list in
  // msgFor1 goes before that field if it is there, and with neither the list is empty.
  const named = recipientsIn[msgFor]
  return (
    named && (
      <>
        {_('msghead_2', 'Message for')} <Recipients named={msgFor1 ?? message[named] ?? []} are={nouns[named]} /> by{' '}
        {creationBy} {msgFrom}
      </>
    )
  )
}

/**
 * Keyed by the fields that recipientsIn can name, so a new kind of recipient there needs its noun
 * here.
 */
const nouns = { msgClass: 'classes', msgTeacher: 'employees', msgStudent: 'students' } as const

/** Of many the number stands there. A press shows who they are. */
function Recipients({ named, are }: { named: string[]; are: (typeof nouns)[keyof typeof nouns] }) {
  // `short` may be a mere number of people, while `whole` is always the full list of names.
  const [short, whole] = [namedOrCounted(named, are), named.join(', ')]
  // When both read the same there is nothing to unfold, and plain text does. Otherwise the short
  // form becomes the summary and the names open behind it.
  if (short === whole) return whole
  return (
    <details class="inline [&[open]::details-content]:inline">
      <summary class="link inline">{short}</summary> {whole}
    </details>
  )
}

/** Words for which a narrow card shows a picture. */
const Short = ({ icon: Icon, children: words }: { icon: LucideIcon; children: string }) => (
  <span title={words}>
    <Icon size={14} class="inline @xl:hidden align-[-2px]" aria-hidden="true" />
    <span class="@max-xl:sr-only">{words}</span>
  </span>
)

/**
 * Tells three states apart: true and false each have their own words, while undefined, where the
 * message doesn't say, shows nothing.
 */
function CommentStatus({ of: { msgComment } }: { of: Message }) {
  // Asked with an empty message on purpose of the check: it tests whether this person could
  // comment at all, not whether this message allows it. Those who couldn't are spared the remark.
  if (msgComment === undefined || !mayComment({}, acting.value, school())) return null
  return msgComment ? (
    <Short icon={MessageCircle}>Comments allowed</Short>
  ) : (
    <Short icon={MessageCircleOff}>Comments not allowed</Short>
  )
}

/** Who wrote a message, about what and for whom: under the subject a line of people, and one of dates. */
export function MessageHead({ of: message, isNew }: { of: Message; isNew?: boolean }) {
  // What is used once or only under a condition stays in `more`. The empty defaults let msgType
  // serve as a key of marks, where '' finds nothing, and give Photo a name in any case.
  const { msgType = '', msgSubject, creationBy = '', creationUrl, creationDate, ...more } = message
  return (
    <header class="@container grid grid-cols-[auto_minmax(0,1fr)] text-base-content/70 text-xs leading-4.5">
      <Photo of={creationUrl} name={creationBy} class="@xl:row-span-2 mr-3 size-[50px] rounded-full" />
      <div class="wrap-anywhere self-center">
        {isNew && <span class="badge badge-primary badge-sm float-right ml-2">New</span>}
        {msgSubject && (
          <h2 class="font-semibold text-base text-base-content">
            {marks[msgType]?.()}
            {msgSubject}
          </h2>
        )}
        <div>
          {audienceOf(message)}{' '}
          {more.stdTeachMsg && (
            <i class="@xl:ml-2 whitespace-nowrap">
              <Short icon={Users}>{_('msghead_6', 'Message is sent to')}</Short> {more.stdTeachMsg.join(' ')}
            </i>
          )}
        </div>
      </div>
      <p class="@max-xl:col-span-2 @max-xl:mt-1 flex flex-wrap gap-x-3">
        {['SMS', 'VoiceSMS', 'SMSVoice', 'Notification'].includes(msgType) && <span>{msgType}</span>}
        <span>
          <span class="@max-xl:sr-only">Created on: </span>
          {ldatet(creationDate)}
        </span>
        {more.targetDate && <b class="font-medium text-base-content">For: {formatDay(more.targetDate)}</b>}
        {more.validFrom && (
          <span>
            Valid From : {ldate(more.validFrom)} To: {ldate(more.validTo)}
          </span>
        )}
        <CommentStatus of={message} />
      </p>
    </header>
  )
}
