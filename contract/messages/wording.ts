import { plainText } from '../markup.ts'
import type { Message } from './message.ts'

/**
 * What was written. Only `message` is formatted; the others are typed into plain boxes. A comment carries the text of its message
 * too, but that isn't its own.
 */
export const wordsOf = ({ comment, message, sms = '' }: Partial<Message>) =>
  comment ?? (message ? plainText(message) : sms)

export const saidIn = (message: Message) =>
  message.comment ?? [message.msgSubject, wordsOf(message)].filter(Boolean).join(': ')

const longest = 80
const shortened = (words: string) =>
  words.length > longest ? `${words.slice(0, longest).replace(/ \S*$/, '')}…` : words

/** What a message is about. Not every kind has a subject, and some are only a picture. */
export const subjectOf = (message: Partial<Message>) =>
  message.msgSubject || shortened(wordsOf(message) || 'A message without text')

/** What stands before a subject that is only "Mathematics". */
const kinds: Record<string, string> = { HomeWork: 'Homework: ', TodayInClass: 'Today in Class: ' }

/** What a notice calls a message, or a comment on one. */
export function titleOf(message: Partial<Message>) {
  const { comment, msgSubject, msgType = '' } = message
  const kind = kinds[msgType] ?? ''
  if (comment) return `comment “${shortened(comment)}”${msgSubject ? ` on ${kind}${shortened(msgSubject)}` : ''}`
  return kind + subjectOf(message)
}
