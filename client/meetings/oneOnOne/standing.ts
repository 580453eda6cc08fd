/*
 * Derives a meeting's standing and a student's connect label from status and start time.
 */
import dayjs from 'dayjs'
import type { Meeting } from '../../../contract/meetings/oneOnOne.ts'

type Held = Pick<Meeting, 'status' | 'startDtTime'>

export const colours = { Completed: '#0B5345', 'To be done': '#E67E22', 'Meeting missed': '#C0392B' }

export function standingOf({ status, startDtTime }: Held, now = new Date()): keyof typeof colours {
  if (status === 'Completed') return status
  // Compares whole minutes: a meeting counts as missed from the minute in which it starts.
  return dayjs(startDtTime).isAfter(now, 'minute') ? 'To be done' : 'Meeting missed'
}

/** How well the school is in touch with the student who has these meetings. */
export function connectOf(meetings: Held[], now = new Date()) {
  if (!meetings.length) return 'No Connect'
  const limit = dayjs(now).subtract(60, 'day')
  // One start inside the limit is enough, whatever its status, and future ones count too.
  return meetings.some(each => limit.isBefore(each.startDtTime)) ? 'Healthy Connect' : 'No Recent Connect'
}
