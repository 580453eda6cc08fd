/*
 * Draws the content of a message according to its msgType. The bodies table picks a function for
 * the type, and the richer types reuse the plain ones: voice messages call sms and add their
 * media, and several written kinds share letter. Formatted text goes through one click handler
 * that either follows a link or opens the pictures.
 */
import type { ComponentChildren } from 'preact'
import type { Message } from '../../contract/messages/message.ts'
import { openLinkRule, wholeAddress } from '../core/navigation/links.ts'
import { aurl } from '../core/school/helpers.ts'
import { showLarge } from '../kit/files/lightbox.ts'
import { Html } from '../kit/Html.tsx'
import { AttachedVideos, Attachments, LinkedMedia } from './Attachments.tsx'
import { Typed } from './Typed.tsx'

const openLink = openLinkRule({ leave: ['#', '#a', '/'], meetings: true })

/** A picture that leads nowhere shows large, with the others of its text. */
function press(event: MouseEvent) {
  const pressed = event.target as Element
  // A picture inside a link counts as the link, so the check for an enclosing anchor has to come
  // before the lightbox.
  if (pressed.tagName !== 'IMG' || pressed.closest('a')) return openLink(event)
  // currentTarget is the element that holds the handler, not the one pressed, so just the pictures
  // of this text are collected. Pressing the third one opens the lightbox at index 2, with the
  // others around it.
  const pictures = [...(event.currentTarget as Element).querySelectorAll('img')]
  void showLarge(
    pictures.map(({ src, alt }) => ({ src, title: alt })),
    pictures.indexOf(pressed as HTMLImageElement),
  )
}

/**
 * One handler on the container serves every link and picture in the text, since clicks bubble up
 * to it.
 */
const Formatted = ({ of }: { of: string | undefined }) => <Html of={of} onClick={press} />

/** Long texts scroll in their place. */
const Block = ({ children }: { children: ComponentChildren }) => <div class="reading-block">{children}</div>

const sms = ({ sms }: Message) => (
  <Block>
    <Typed of={sms} />
  </Block>
)

/**
 * The badge and the attachments stand outside the Block, so they stay in view while a long text
 * scrolls.
 */
const letter = (message: Message) => (
  <>
    <Block>
      <Formatted of={message.message} />
    </Block>
    {message.badge && (
      <p class="flex items-center gap-3">
        <img src={aurl(message.badge.badgeUrl)} alt="" class="size-[50px]" />
        {message.badge.desc}
      </p>
    )}
    <Attachments of={message} />
  </>
)

/** What a message says, by its kind. */
const bodies: Record<string, (message: Message) => ComponentChildren> = {
  SMS: sms,
  Notification: sms,
  VoiceSMS: message => (
    <>
      {sms(message)}
      <LinkedMedia of={message} />
      <AttachedVideos of={message} />
    </>
  ),
  // The recording is optional, and with preload off it isn't fetched until someone plays it.
  SMSVoice: message => (
    <>
      {sms(message)}
      {message.audioURL && (
        // biome-ignore lint/a11y/useMediaCaption: what people record has no captions
        <audio class="w-full" src={wholeAddress(message.audioURL)} controls preload="none" />
      )}
    </>
  ),
  // Unlike letter, a mail isn't put in a scrolling Block and shows no badge.
  Mail: message => (
    <>
      <Formatted of={message.message} />
      <Attachments of={message} />
    </>
  ),
  WebApp: letter,
  TodayInClass: letter,
  HomeWork: letter,
  Review: letter,
  Reco: letter,
  Badge: letter,
  Absent: ({ msgStudent }) => msgStudent && <p>Absent Student Id : {msgStudent.join(' ')}</p>,
}

/**
 * A message without a type, or with one that bodies doesn't know, has an empty body rather than an
 * error.
 */
export const MessageBody = ({ of: message }: { of: Message }) => <>{bodies[message.msgType ?? '']?.(message)}</>
