/*
 * Pins the limits of standingOf and connectOf against a fixed clock.
 */
import { expect, test } from 'vitest'
import { connectOf, standingOf } from './standing.ts'

const now = new Date('2026-03-12T10:00:10')
const at = (time: string, status: 'Scheduled' | 'Completed' = 'Scheduled') => ({ status, startDtTime: new Date(time) })

// 10:00:50 is later than now but within the same minute, so it counts as missed.
test.each([
  [at('2026-03-12T10:00:50'), 'Meeting missed'],
  [at('2026-03-12T10:01:00'), 'To be done'],
  [at('2026-04-01T10:00:00', 'Completed'), 'Completed'],
])('%j is %s', (meeting, standing) => expect(standingOf(meeting, now)).toBe(standing))

// Exactly 60 days back is no longer recent; one second later is.
test.each([
  [[], 'No Connect'],
  [[at('2026-01-11T10:00:10')], 'No Recent Connect'],
  [[at('2025-01-01T10:00:00'), at('2026-01-11T10:00:11')], 'Healthy Connect'],
])('%j is %s', (meetings, connect) => expect(connectOf(meetings, now)).toBe(connect))
