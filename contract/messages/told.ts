import type { Doc } from '../collections.ts'
import type { RecordId } from '../ids.ts'
import { kind, shaped } from '../kind.ts'

/** What a family was told last of one matter that it relies on from day to day, such as where its child's bus stops; or a driver. */
export interface Told extends Doc {
  type: 'told'
  schoolId: string
  /** The record of the student or the employee. */
  whose: RecordId
  matter: string
  /** What held then, as whoever tells of the matter puts it. */
  holds: unknown
  /** The numbers and addresses to which that has gone, where it leaves the application. */
  to?: string[]
}
export const LastTold = kind('AuditLog', { type: 'told' }, 'schoolId', shaped<Told>())
