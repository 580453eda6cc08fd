import type { Doc } from '../collections.ts'
import { kind, shaped } from '../kind.ts'

/** A newsletter as it was when it was archived under the title `desc`. */
export interface SchlNewsletter extends Doc {
  type: 'newsletter'
  schoolID: string
  desc: string
  content: string
  createdDt: Date
}
export const Newsletters = kind('SchoolOther', { type: 'newsletter' }, 'schoolID', shaped<SchlNewsletter>())
