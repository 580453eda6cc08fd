/*
 * News items and thoughts of the day are both stored as 'SchoolNews' and told apart by `recType`
 * alone, so whatever reads or writes them should go through the matching kind. Both records spread
 * the required ids in `origin`.
 */
import type { Doc } from '../collections.ts'
import { day, lines, moment, type RecordOf, record, required, text } from '../fields.ts'
import { kind } from '../kind.ts'

// Short public notices of a school. `msg` may hold markup.

const origin = { schoolId: required(text('School Id')), creationId: required(text()) }

export const SchlNewsItem = record({
  ...origin,
  msgSubject: required(text('Subject')),
  creationDate: required(day('Posting Date')),
  msg: required(lines('News', 10)),
})
export const NewsItems = kind('SchoolNews', { recType: 'news' }, 'schoolId', SchlNewsItem)
export type NewsItem = Doc & RecordOf<typeof SchlNewsItem>

const SchlThought = record({
  ...origin,
  creationDate: required(moment()),
  msg: required(lines('Thought of the Day')),
})
export const Thoughts = kind('SchoolNews', { recType: 'thought' }, 'schoolId', SchlThought)
