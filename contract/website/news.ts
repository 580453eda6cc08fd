import type { Doc } from '../collections.ts'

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

/** A thought of the day. */
export interface SchlThought extends Notice {
  recType: 'thought'
}
