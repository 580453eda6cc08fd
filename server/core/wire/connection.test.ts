/*
 * Checks when a connection tells its client of a change, when it cuts the client off, and how a
 * subscription keeps up with the calendar. Two tests use clients of a sample school; the two about
 * overload and failing answers build a connection on a fake socket, with a hub of its own.
 */
import type { Socket } from 'socket.io'
import { expect, test, vi } from 'vitest'
import { addDays, today } from '../../../contract/days.ts'
import { Students } from '../../../contract/people/kinds.ts'
import { Quizzes } from '../../../contract/quizzes/kinds.ts'
import { features } from '../../features.ts'
import { sampleSchool } from '../../testing.ts'
import { Connection } from './connection.ts'
import { Hub } from './hub.ts'
import { serviceOf } from './service.ts'

const { store, as, hub } = sampleSchool()

/** A visitor at a server so busy that all work has to wait. */
function waitingVisitor() {
  const listeners = new Map<string, (...content: unknown[]) => void>()
  const socket = {
    handshake: { auth: {} },
    use: vi.fn(),
    emit: vi.fn(),
    disconnect: vi.fn(),
    on: listeners.set.bind(listeners),
  }
  const busy = new Hub(store)
  // Only the next two readings of the clock are made up; after those the real clock answers again.
  vi.spyOn(performance, 'now').mockReturnValueOnce(Infinity).mockReturnValueOnce(0)
  new Connection(socket as unknown as Socket, store, serviceOf(features), busy)
  return { socket, ping: (answer?: () => void) => listeners.get('call')!('connectivity.ping', [1], answer) }
}

test('nobody is shown a change before it is on the disk', async () => {
  const principal = await as('principal')
  const name = () => principal.holds('Student')[0]?.studentName
  // Not awaited yet: the subscription has to come while the change is still on its way to the
  // disk.
  const writing = store.change(() => store.update(Students, 'GRN-S1001', { set: { studentName: 'Not yet' } }))
  principal.subscribe('studentone', 'GRN-S1001')
  expect(name()).toBeUndefined()
  await writing
  expect(name()).toBe('Not yet')
})

test('who asks faster than anybody could be answered is cut off', () => {
  const { socket, ping } = waitingVisitor()
  // Each call adds one to the line: 2000 are let in, and the next finds it full.
  for (let count = 0; count < 2000; count++) ping()
  expect(socket.disconnect).not.toHaveBeenCalled()
  ping()
  expect(socket.disconnect).toHaveBeenCalled()
})

test('an answer that can’t be sent ends its connection, not the server', async () => {
  const { socket, ping } = waitingVisitor()
  vi.spyOn(console, 'error').mockImplementationOnce(() => {})
  // The answer function throws, which the connection catches, logs and meets by disconnecting.
  ping(() => expect.unreachable())
  await expect.poll(() => socket.disconnect).toHaveBeenCalled()
})

test('an open subscription follows the day', async () => {
  const student = await as('student')
  const { _id, classId } = store.first(Quizzes, { show: true, classId: { $regex: /-5-A$/ } })!
  const tomorrow = addDays(today(), 1)
  await store.change(() => store.update(Quizzes, _id, { set: { relDt: tomorrow } }))
  student.subscribe('classQuizMainStd', classId, 'GRN')
  const isOffered = () => student.holds(Quizzes).some(quiz => quiz._id === _id)
  expect(isOffered()).toBe(false)
  // 25 hours reach the next day from any hour. No record changes, so the renewal has to bring the
  // quiz.
  vi.setSystemTime(Date.now() + 25 * 3_600_000)
  hub.renew()
  vi.useRealTimers()
  expect(isOffered()).toBe(true)
})
