import dayjs from 'dayjs'
import type { ClassAbsenceDay } from '../../../contract/attendance/records.ts'
import type { Classyear } from '../../../contract/classes/classyear.ts'
import { Classes } from '../../../contract/classes/kinds.ts'
import type { AnyDay, Day } from '../../../contract/days.ts'
import { Passages } from '../../../contract/transport/kinds.ts'
import { isComing, type Passage, passageTypes } from '../../../contract/transport/pickUps.ts'
import type { Records } from '../../core/records/records.ts'
import { counting, isOfDay, missedOn, rollCallsOn } from './absence.ts'

/** Where a child is on a day: roll calls say it, whoever records how it came and went, and the family. The latest word holds. */

interface Word {
  isAtSchool: boolean
  at: Date
}

interface Called extends Word {
  isNotified: boolean
}

/** What the roll calls of one day say, the latest last. */
function wordsIn(rollCalls: ClassAbsenceDay[]) {
  const missed = missedOn(rollCalls)
  const words = rollCalls.flatMap(rollCall =>
    rollCall.marks.map(({ _id, checked, checkedN, at = rollCall.takenAt }) => {
      const ofDay = isOfDay(rollCall.subject)
      // What is noted of the morning, when the second half has been called, tells nobody where the child is now.
      const isAtSchool = ofDay ? !missed.get(_id)?.includes('Second Half') : checked
      return { _id, isAtSchool, at, ofDay, isNotified: !isAtSchool && checkedN }
    }),
  )
  return words.sort((one, other) => one.at.getTime() - other.at.getTime())
}

/** What they say last of each child. A lesson's says it as much as the day's. */
export const calledIn = (rollCalls: ClassAbsenceDay[]): Map<string, Called> =>
  new Map(wordsIn(rollCalls).map(word => [word._id, word]))

/** Whether it is missing, and its family hasn't said so. */
export const isMissed = (called: Called | undefined) => !!called && !called.isAtSchool && !called.isNotified

/** Those who weren't at school at all. Who is late was, as soon as a lesson's teacher has seen the child. */
export function absentOn(store: Records, aClass: Classyear, day: AnyDay): Set<string> {
  const rollCalls = counting(store, rollCallsOn(store, aClass, day))
  const seen = new Set<string>()
  for (const { _id, isAtSchool, ofDay } of wordsIn(rollCalls))
    if (isAtSchool) seen.add(_id)
    else if (ofDay) seen.delete(_id)
  return new Set([...missedOn(rollCalls)].flatMap(([id, halves]) => (halves.length > 1 && !seen.has(id) ? id : [])))
}

/** The same by the main classes of some students. Who skips a club was at school. */
export function awayAmong(store: Records, students: string[], day: AnyDay): Set<string> {
  const classes = store.find(Classes, { typeOfClass: 'Main', 'studentList._id': { $in: students } })
  return new Set(classes.flatMap(aClass => [...absentOn(store, aClass, day)]))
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
