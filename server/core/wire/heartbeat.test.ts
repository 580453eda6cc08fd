/*
 * Sends a large and a small call through a slowed line to a real Socket.IO server, and expects
 * both answers back although the large one takes longer than a heartbeat. Server and client run in
 * this process on the faked clock, which moves on inside inTime, so work that depends on a faked
 * timer has to be wrapped in it.
 */
import { once } from 'node:events'
import { createServer } from 'node:http'
import type { AddressInfo } from 'node:net'
import timers from 'node:timers'
import { setTimeout as pause } from 'node:timers/promises'
import { Server } from 'socket.io'
import { io } from 'socket.io-client'
import { afterAll, expect, test, vi } from 'vitest'
import { packets } from '../../../client/core/service/packets.ts'
import { slowLine } from '../../../test/slowLine.ts'
import { paced } from './pacing.ts'
import { boundedParser } from './packets.ts'

// The clock stands still while the machine is busy: ten milliseconds pass once all have done what there was to do.
vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout', 'setInterval', 'clearInterval', 'Date', 'performance'] })
// The library takes its own from here.
Object.assign(timers, { setTimeout, clearTimeout })
async function inTime<T>(work: Promise<T>) {
  let isOver = false
  const end = () => {
    isOver = true
  }
  // A failure ends the loop too, and returning the same promise hands it on to the caller.
  work.then(end, end)
  while (!isOver) {
    // This pause has to run on the real clock: nothing moves the faked one while it lasts.
    await pause(1)
    await vi.advanceTimersByTimeAsync(10)
  }
  return work
}

const server = createServer().listen(0, '127.0.0.1')
await once(server, 'listening')
const heartbeat = { pingInterval: 300, pingTimeout: 2000, wsEngine: paced(2000) }
const live = new Server(server, { parser: boundedParser, maxHttpBufferSize: 20e6, ...heartbeat })
live.on('connection', socket => socket.on('call', (rows: unknown[], answer) => answer(rows)))
afterAll(() => inTime(live.close()))

test('what is on its way longer than a heartbeat arrives, whole and unbroken, and a small answer after it', async () => {
  const port = await slowLine((server.address() as AddressInfo).port, 400_000)
  const socket = io(`http://127.0.0.1:${port}`, { parser: packets, transports: ['websocket'], reconnection: false })
  // Without this, a lost connection would leave both calls waiting for good, as the client is told
  // not to reconnect.
  const broken = new Promise<never>((_, fail) => socket.once('disconnect', reason => fail(new Error(reason))))
  const ask = (rows: unknown[]) => Promise.race([broken, new Promise(answer => socket.emit('call', rows, answer))])
  const rows = Array.from({ length: 100_000 }, (_, row) => [`Child ${row}`, 'A', 5, null])
  const [all, few] = await inTime(Promise.all([ask(rows), ask([1])]))
  expect(all).toEqual(rows)
  expect(few).toEqual([1])
  socket.close()
})
