import type { Message } from '../../contract/messages/message.ts'

const signs: Record<string, string> = { amp: '&', lt: '<', gt: '>', quot: '"', '#39': "'", nbsp: ' ' }

/** The words of a formatted text, on one line. */
const plainText = (markup: string) =>
  markup
    .replace(/<\/?(?:p|div|br|li|h\d|t[dh])\b[^<>]*>/gi, ' ')
    .replace(/<\/?[a-z][^<>]*>/gi, '')
    .replace(/&(amp|lt|gt|quot|#39|nbsp);/g, (_, name: string) => signs[name]!)
    .replace(/\s+/g, ' ')
    .trim()

/** What was written. A comment carries the text of its message too, but that isn't its own. */
export const wordsOf = ({ comment, message, sms }: Partial<Message>) => comment ?? plainText(message || sms || '')

const longest = 80

/** What a notice calls a message. Not every kind has a subject, and some are only a picture. */
export function titleOf(message: Partial<Message>) {
  if (message.msgSubject) return message.msgSubject
  const words = wordsOf(message) || 'A message without text'
  return words.length > longest ? `${words.slice(0, longest).replace(/ \S*$/, '')}…` : words
}
