// @vitest-environment jsdom
import type { Signal } from '@preact/signals'
import { beforeEach, expect, test, vi } from 'vitest'
import { account, connected } from '../service/connection.ts'
import { ServiceError } from '../service/press.ts'
import { device, keepDeed, takeBack, unsentOf } from './deeds.ts'
import { questions } from './notices.ts'

/**
 * Vitest moves vi.mock above the imports, so what its factory uses has to be hoisted with it.
 */
const school = vi.hoisted(() => vi.fn(async (..._: unknown[]) => {}))
vi.mock('../service/connection.ts', async () => {
  const { signal } = await import('@preact/signals')
  // The press's number and time come first in each recorded call, followed by the method and its
  // arguments.
  const callSince =
    (earlier: unknown) =>
    (...said: unknown[]) =>
      school(earlier, ...said)
  return { account: signal('ramesh'), connected: signal(false), callSince }
})
vi.spyOn(console, 'warn').mockImplementation(() => {})

const line = connected as Signal<boolean>
const board = (about = 'diya') =>
  keepDeed({ method: 'userschool', args: [], about, name: 'Diya Krishnan', what: 'Pick' })
const isUnsent = () => unsentOf('userschool', 'diya').length > 0
const undo = (about: string) => takeBack(unsentOf('userschool', about)[0]!, 'pickBack', 'GRN', 'its number')

// The line goes down first: with it up, setting the account or device.loaded would make the effect
// in deeds.ts send what is still stored.
beforeEach(async () => {
  line.value = false
  account.value = 'ramesh'
  questions.value = []
  school.mockReset()
  await device.clear()
  device.loaded.value = true
})

test('what was recorded without a line goes by itself with the time of its press, but for what was taken back', async () => {
  expect([await board(), await board('kabir')]).toEqual([false, false])
  // Removes Kabir's pick, which never left, and keeps a pickBack deed in its place.
  await undo('kabir')
  const { _id: number, dt: since } = unsentOf('userschool', 'diya')[0]!
  // Raising the line is all it takes: the effect runs sendAll, which sends the oldest deed first,
  // Diya's and then the pickBack.
  line.value = true
  await expect.poll(isUnsent).toBe(false)
  // Another tab may have sent it, so the school hears of that.
  const back = [expect.anything(), 'pickBack', 'GRN', 'its number']
  await expect.poll(() => school.mock.calls).toEqual([[{ number, since }, 'userschool'], back])
})

test.each([
  ['the line breaks again', () => Promise.reject(new ServiceError({ text: 'Lost' }, true)), true, 0],
  [
    'the sign-in has ended',
    async () => {
      // The account changes before the error is thrown, so send finds another person than the
      // deed's and keeps it, although this error isn't a lost line.
      account.value = null
      throw new ServiceError({ text: 'You are not authorised' })
    },
    true,
    0,
  ],
  ['the school refuses', () => Promise.reject(new ServiceError({ text: 'Not a passenger' })), false, 1],
] as const)('it stays until the school has decided: %s', async (_, answer, stays, told) => {
  await board()
  school.mockImplementationOnce(answer)
  line.value = true
  await expect.poll(() => school.mock.calls.length).toBe(1)
  // One turn of the timer queue lets send deal with the rejection before the outcome is checked.
  await new Promise(resolve => setTimeout(resolve))
  // Unsent deeds are looked up by person, so the account must be back to find them. After the
  // ended sign-in this also starts a new sending, but that can't remove the deed before the next
  // line has looked.
  account.value = 'ramesh'
  expect([isUnsent(), questions.value.length]).toEqual([stays, told])
})

test('what has left may have arrived: the school is told that it was taken back, as often as the line breaks', async () => {
  const lost = () => Promise.reject(new ServiceError({ text: 'Lost' }, true))
  line.value = true
  school.mockImplementationOnce(lost)
  // The call fails as lost, so the pick stays on the device, and the school may have it or not.
  await board()
  school.mockImplementationOnce(lost)
  await undo('diya')
  expect(isUnsent()).toBe(false)
  await expect.poll(() => school.mock.calls.length).toBe(2)
  // A signal tells its effects only of a change, so the line has to drop before it can come up and
  // send again.
  line.value = false
  line.value = true
  await expect.poll(() => unsentOf('pickBack', 'diya').length).toBe(0)
  // Leaves out each call's number and time. The pick went once, and its taking back twice, because
  // the first attempt was lost.
  expect(school.mock.calls.map(([, ...said]) => said)).toEqual([
    ['userschool'],
    ['pickBack', 'GRN', 'its number'],
    ['pickBack', 'GRN', 'its number'],
  ])
})

test('what another tab has discarded doesn’t go', async () => {
  await board()
  // The deed is still in this tab's store, but isGone says otherwise once, so send drops it before
  // calling the school.
  vi.spyOn(device, 'isGone').mockResolvedValueOnce(true)
  line.value = true
  await expect.poll(isUnsent).toBe(false)
  expect(school).not.toHaveBeenCalled()
})

test('who waits for the answer gets it, and nothing is kept of what was refused', async () => {
  line.value = true
  expect(await board()).toBe(true)
  school.mockRejectedValueOnce(new ServiceError({ text: 'Not a passenger' }))
  // The refusal comes while keepDeed still waits, so it is thrown to the caller and no dialog
  // opens; the deed is removed all the same.
  await expect(board()).rejects.toThrow('Not a passenger')
  expect([isUnsent(), questions.value]).toEqual([false, []])
})
