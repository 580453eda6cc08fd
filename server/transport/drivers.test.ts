/*
 * Follows a driver through two days at a sample school: he is given a second route beside his own,
 * then loses it again, and his latest notice has to say what holds each time. The clock is faked
 * and stands still, so the next day comes only when the test sets it.
 */
import { afterAll, expect, test, vi } from 'vitest'
import { Classes } from '../../contract/classes/kinds.ts'
import { servingIn } from '../../contract/classes/stays.ts'
import { addDays, momentOn, today } from '../../contract/days.ts'
import { LastTold, Notices } from '../../contract/messages/kinds.ts'
import { sampleSchool } from '../testing.ts'

vi.useFakeTimers({ toFake: ['Date'], now: momentOn('2026-10-05', '06:00') })
afterAll(() => void vi.useRealTimers())
const { store, as } = sampleSchool()

const route = (class1: string) => store.first(Classes, { schoolID: 'GRN', class1 })!

test('a driver who stands in on a second bus still has his own, and whose that was comes back to his days', async () => {
  const office = await as('transport')
  const [own, other] = [route('Route1'), route('Route2')]
  const notice = () => store.find(Notices, { userId: 'user-driver', 'about.cache': LastTold.cache }).at(-1)!.data
  const drive = (busDriver: string[] = []) => office.update(Classes, other._id, { set: { busDriver } })
  const before = servingIn(other)
  await drive(own.busDriver)
  const [first, ...lines] = notice().post!.msg!.split('\n')
  expect(first).toBe('Your school buses from now on:')
  // His own route takes one line, while the added one is followed by its stops.
  expect(lines.slice(0, 3)).toEqual([
    expect.stringMatching(/^Route 1: Lake Road, bus/),
    expect.stringMatching(/^Route 2: /),
    expect.stringContaining(other.busStop![0]!.stopName!),
  ])
  expect(JSON.stringify(notice())).toContain(other._id)
  vi.setSystemTime(momentOn(addDays(today(), 1), '06:00'))
  // This hands back the drivers from the start, so `other` has to be the route as it was read
  // before the first change.
  await drive(other.busDriver)
  expect(notice().post!.msg).toMatch(/^Your school bus from now on:\nRoute 1/)
  expect(servingIn(route('Route2'))).toEqual(before)
})
