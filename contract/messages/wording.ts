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

/** What a notice calls a message, or a comment on one. Not every kind has a subject, and some are only a picture. */
export function titleOf(message: Partial<Message>) {
  const { comment, msgSubject } = message
  if (comment) return `comment “${shortened(comment)}”${msgSubject ? ` on ${shortened(msgSubject)}` : ''}`
  return msgSubject || shortened(wordsOf(message) || 'A message without text')
}
