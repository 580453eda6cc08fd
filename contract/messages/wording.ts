import { plainText } from '../markup.ts'
import type { Message } from './message.ts'

/**
 * What was written. Only `message` is formatted; the others are typed into plain boxes. A comment carries the text of its message
 * too, but that isn't its own.
 */
export const wordsOf = ({ comment, message, sms = '' }: Partial<Message>) =>
  comment ?? (message ? plainText(message) : sms)

export const saidIn = (message: Message) => [message.msgSubject, wordsOf(message)].filter(Boolean).join(': ')

const longest = 80

/** What a message is about. Not every kind has a subject, and some are only a picture. */
export function subjectOf(message: Partial<Message>) {
  if (message.msgSubject) return message.msgSubject
  const words = wordsOf(message) || 'A message without text'
  return words.length > longest ? `${words.slice(0, longest).replace(/ \S*$/, '')}…` : words
}

/** What stands before a subject that is only "Mathematics". */
const kinds: Record<string, string> = { HomeWork: 'Homework: ', TodayInClass: 'Today in Class: ' }

/** What a notice calls a message. */
export const titleOf = (message: Partial<Message>) => (kinds[message.msgType ?? ''] ?? '') + subjectOf(message)
