import { once } from 'node:events'
import { createServer } from 'node:http'
import type { AddressInfo } from 'node:net'
import { Server } from 'socket.io'
import { io } from 'socket.io-client'
import { afterAll, expect, test } from 'vitest'
import { packets } from '../../../client/core/service/packets.ts'
import { slowLine } from '../../../test/slowLine.ts'
import { paced } from './pacing.ts'
import { boundedParser } from './packets.ts'

const server = createServer().listen(0, '127.0.0.1')
await once(server, 'listening')
const heartbeat = { pingInterval: 300, pingTimeout: 2000, wsEngine: paced(2000) }
const live = new Server(server, { parser: boundedParser, maxHttpBufferSize: 20e6, ...heartbeat })
live.on('connection', socket => socket.on('call', (rows: unknown[], answer) => answer(rows)))
afterAll(() => live.close())

test('what is on its way longer than a heartbeat arrives, whole and unbroken, and a small answer after it', async () => {
  const port = await slowLine((server.address() as AddressInfo).port, 400_000)
  const socket = io(`http://127.0.0.1:${port}`, { parser: packets, transports: ['websocket'], reconnection: false })
  const broken = new Promise<never>((_, fail) => socket.once('disconnect', reason => fail(new Error(reason))))
  const ask = (rows: unknown[]) => Promise.race([broken, new Promise(answer => socket.emit('call', rows, answer))])
  const rows = Array.from({ length: 100_000 }, (_, row) => [`Child ${row}`, 'A', 5, null])
  const [all, few] = await Promise.all([ask(rows), ask([1])])
  expect(all).toEqual(rows)
  expect(few).toEqual([1])
  socket.close()
})
