import dayjs from 'dayjs'
import type { Classyear } from '../../../contract/classes/classyear.ts'
import type { AnyDay, Day } from '../../../contract/days.ts'
import { Passages } from '../../../contract/transport/kinds.ts'
import { isComing, type Passage, passageTypes } from '../../../contract/transport/pickUps.ts'
import type { Records } from '../../core/records/records.ts'
import { missedOn, rollCallsOn } from './absence.ts'

/** Where a child is on a day: roll calls say it, whoever records how it came and went, and the family. The latest word holds. */

interface Word {
  isAtSchool: boolean
  at: Date
}

/** By the roll calls of the day, of those who were marked. */
export function calledOn(store: Records, aClass: Classyear, day: AnyDay): Map<string, Word> {
  const rollCalls = rollCallsOn(store, aClass, day).sort(
    (one, other) => one.takenAt.getTime() - other.takenAt.getTime(),
  )
  const missed = missedOn(rollCalls)
  return new Map(
    rollCalls.flatMap(({ marks, takenAt: at }) =>
      marks.map(({ _id }) => [_id, { isAtSchool: !missed.get(_id)?.includes('Second Half'), at }]),
    ),
  )
}

/** What was recorded of a child's way on that day, the latest first. */
export const passagesOf = (store: Records, studentId: string, recordDt: Day) =>
  store.find(Passages, { studentId, recordDt }, { sort: { createdDt: -1 } })

/** The last time that the child came to class or went home from there. A bus only brings it nearer. */
export const atClass = (passages: Passage[]) =>
  passages.find(({ type }) => type === passageTypes.pick1 || type === passageTypes.drop1)

/** "Went home: Mother (11:05 am)" */
export const saidOf = ({ info, createdDt }: Passage) => `${info} (${dayjs(createdDt).format('h:mm a')})`

export const wordOf = (passage: Passage | undefined): Word | undefined =>
  passage && { isAtSchool: isComing(passage), at: passage.createdDt }

/** Nothing where nobody has said anything. */
export const isAtSchool = (...words: (Word | undefined)[]) =>
  words.flatMap(word => word ?? []).sort((one, other) => other.at.getTime() - one.at.getTime())[0]?.isAtSchool
