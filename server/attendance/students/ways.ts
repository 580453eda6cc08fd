import dayjs from 'dayjs'
import type { Day } from '../../../contract/days.ts'
import { GateEntries } from '../../../contract/library/kinds.ts'
import { Students } from '../../../contract/people/kinds.ts'
import { Passages } from '../../../contract/transport/kinds.ts'
import type { Passage } from '../../../contract/transport/pickUps.ts'
import type { Records } from '../../core/records/records.ts'

/** What was recorded of a child's way: whoever saw it come or go has said so, in class, at a bus or at the gate. */
export interface Way {
  /** The record that says it. */
  record: string
  day: Day
  at: Date
  said: string
  /** Whether it has come to school by it, or gone from there. A bus only brings it nearer. */
  isAtSchool?: boolean | undefined
}

/** "Went home: Mother (11:05 am)" */
export const saidOf = (info: string, at: Date) => `${info} (${dayjs(at).format('h:mm a')})`

const leadsToSchool: Partial<Record<Passage['type'], boolean>> = { OthPick: true, OthDrop: false }

/** All ways of a child, of one day or of all, the latest last. */
export function waysOf(store: Records, studentId: string, on?: Day): Way[] {
  const { schoolID, studentID = '' } = store.get(Students, studentId) ?? {}
  const passages = store.find(Passages, { studentId, ...(on && { recordDt: on }) })
  const inside = { schoolID, studentID, person: 'Student', allowedInside: 'Yes' } as const
  const entries = store.find(GateEntries, { ...inside, ...(on && { regDate: on }) })
  const way = (record: string, day: Day, at: Date, info: string, isAtSchool?: boolean): Way => ({
    record,
    day,
    at,
    said: saidOf(info, at),
    isAtSchool,
  })
  return [
    ...passages.map(({ _id, recordDt, type, createdDt, info }) =>
      way(_id, recordDt, createdDt, info, leadsToSchool[type]),
    ),
    ...entries.flatMap(({ _id, regDate, creationDate: cameAt = new Date(), leftAt }) => [
      way(_id, regDate, cameAt, 'Came in at the gate', true),
      // The form knows no seconds.
      ...(leftAt ? [way(_id, regDate, leftAt > cameAt ? leftAt : cameAt, 'Left by the gate', false)] : []),
    ]),
  ].sort((one, other) => +one.at - +other.at)
}

/** Whether a child has still gone home, or come, by what was recorded: what was noted for the wrong one is taken back. */
export const hasGoneBy = (store: Records, record: string) =>
  !!store.get(Passages, record) || !!store.get(GateEntries, record)?.leftAt
export const hasComeBy = (store: Records, record: string) =>
  !!store.get(Passages, record) || store.get(GateEntries, record)?.allowedInside === 'Yes'
