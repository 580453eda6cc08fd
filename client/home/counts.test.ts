/*
 * Holds one reminder against a fixed clock and checks at which moments it counts as due within
 * three days.
 */
import { expect, test } from 'vitest'
import type { InAppNotice } from '../../contract/messages/notice.ts'
import { dueSoon } from './counts.ts'

const now = new Date('2026-06-10T09:00:00Z')

test.each([
  ['in two days', '2026-06-12T09:00:00Z', 1],
  ['three days to the minute', '2026-06-13T09:00:00Z', 1],
  ['in four days', '2026-06-14T09:00:00Z', 0],
  ['an hour ago', '2026-06-10T08:00:00Z', 0],
  ['without a moment', undefined, 0],
])('a reminder %s', (_, moment, count) => {
  const notice: InAppNotice = {
    _id: 'n',
    userId: 'u',
    schoolId: 'GRN',
    courier: 'inAppMsgR',
    read: false,
    timestamp: now,
    data: { post: { msg: 'Sports day', tdate: moment ? new Date(moment) : undefined } },
  }
  // The read copy and the plain message share the reminder's moment, so a count of 1 shows that
  // both were left out.
  expect(dueSoon([notice, { ...notice, read: true }, { ...notice, courier: 'inAppMsg' }], now)).toBe(count)
})
