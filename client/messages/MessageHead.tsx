import { TriangleAlert } from 'lucide-preact'
import type { ComponentChildren } from 'preact'
import { mayComment } from '../../contract/messages/comments.ts'
import type { Message } from '../../contract/messages/message.ts'
import { ldate, ldatet, lday } from '../core/helpers.ts'
import { school } from '../core/session.ts'
import { state } from '../core/state.ts'
import { _ } from '../core/texts/index.ts'
import { Photo } from '../kit/Photo.tsx'
import { recipientsIn } from './compose.ts'

const clap = () => <img src="/clap.png" alt="" class="mr-1.5 inline size-6" />

/** What stands before the subject of some kinds. */
const marks: Record<string, () => ComponentChildren> = {
  Badge: clap,
  Reco: clap,
  HomeWork: () => (
    <>
      <TriangleAlert size={18} class="mr-1 inline text-error" aria-hidden="true" />
      {_('msghead_7', 'Homework')}:{' '}
    </>
  ),
  TodayInClass: () => `${_('msghead_8', 'Today in Class')}: `,
}

function audienceOf(message: Message) {
  const { msgFor = '', msgFor1, creationBy = '', msgFrom = '' } = message
  if (msgFor === 'Admin') return `${_('msghead_1', 'Message for School')} ${creationBy} ${msgFrom}`
  if (msgFor === 'Mgmt') return `${_('msghead_5', 'Message for School Management')} ${creationBy} by ${msgFrom}`
  const named = recipientsIn[msgFor]
  return (
    named &&
    `${_('msghead_2', 'Message for')} ${(msgFor1 ?? message[named] ?? []).join(', ')} by ${creationBy} ${msgFrom}`
  )
}

function commentStatus(message: Message) {
  const isOpenTo = mayComment({}, state.crole, school())
  if (!isOpenTo || message.msgComment === undefined) return ''
  return message.msgComment ? 'Comments allowed' : 'Comments not allowed'
}

/** Who wrote a message, about what and for whom. */
export function MessageHead({ of: message, isNew }: { of: Message; isNew?: boolean }) {
  const { msgType = '', msgSubject, creationBy = '', creationUrl, creationDate, ...more } = message
  return (
    <header class="flex gap-3">
      <Photo of={creationUrl} name={creationBy} class="size-[50px] rounded-full" />
      <div class="min-w-0 grow text-base-content/70 text-xs leading-5 sm:text-sm">
        {isNew && <span class="badge badge-primary badge-sm float-right ml-2">New</span>}
        {msgSubject && (
          <h2 class="wrap-anywhere font-semibold text-base text-base-content">
            {marks[msgType]?.()}
            {msgSubject}
          </h2>
        )}
        {['SMS', 'Notification'].includes(msgType) && <p>{msgType}</p>}
        {more.targetDate && <p>For: {lday(more.targetDate)}</p>}
        {more.validFrom && (
          <p>
            Valid From : {ldate(more.validFrom)} To: {ldate(more.validTo)}
          </p>
        )}
        <p>
          Created on: {ldatet(creationDate)} <i>{commentStatus(message)}</i>
        </p>
        <p class="wrap-anywhere">{audienceOf(message)}</p>
        {more.stdTeachMsg && (
          <p>
            <i>
              {_('msghead_6', 'Message is sent to')} {more.stdTeachMsg.join(' ')}
            </i>
          </p>
        )}
      </div>
    </header>
  )
}
