import type { Doc } from '../collections.ts'
import { kind, shaped } from '../kind.ts'

/** Short public notices of a school; `msg` may hold markup. */
interface Notice extends Doc {
  schoolId: string
  creationId: string
  creationDate: Date
  msg: string
}

export interface SchlNewsItem extends Notice {
  recType: 'news'
  msgSubject: string
}
export const NewsItems = kind('SchoolNews', { recType: 'news' }, 'schoolId', shaped<SchlNewsItem>())

/** A thought of the day. */
export interface SchlThought extends Notice {
  recType: 'thought'
}
export const Thoughts = kind('SchoolNews', { recType: 'thought' }, 'schoolId', shaped<SchlThought>())
