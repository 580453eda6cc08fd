/*
 * Checks `coincide` on pairs of meetings on one day, with and without an end.
 */
import { expect, test } from 'vitest'
import { coincide } from './oneOnOne.ts'

const at = (from: string, to?: string) => ({
  startDtTime: new Date(`2026-10-14T${from}`),
  ...(to && { endDtTime: new Date(`2026-10-14T${to}`) }),
})

test.each([
  [at('10:00', '10:30'), at('10:15', '10:45'), true],
  [at('10:00', '10:30'), at('10:30', '11:00'), false],
  [at('10:00', '11:00'), at('10:30'), true],
  [at('10:00'), at('10:00'), true],
  [at('10:00'), at('10:05'), false],
])('%o and %o', (one, other, expected) => {
  // Both orders are tried, since the answer must not depend on which meeting comes first.
  expect([coincide(one, other), coincide(other, one)]).toEqual([expected, expected])
})
