import type { IncomingMessage } from 'node:http'
import type { Socket } from 'node:net'
import type { Duplex } from 'node:stream'
import { type WebSocket, WebSocketServer } from 'ws'

/**
 * A heartbeat that stands behind a megabyte comes too late on a slow line, and the connection counts as dead while it is at
 * its busiest. So no more is sent than the line has room for, and what comes in is as good a sign of life as an answer.
 */

/** In bytes: what may be on its way. A line that carries it quickly gets more. */
const room = { first: 65_536, least: 32_768, most: 524_288 }
/** In milliseconds: that is quick, and that is slow. */
const quick = 250
const slow = 1500

/** The texts by which the library asks for a sign of life and gives one. Everything else is bytes. */
const question = '2'
const answer = '3'

type Sent = (error?: Error) => void

function pace(client: WebSocket, line: Socket, patience: number) {
  const send = client.send.bind(client)
  const waiting: Uint8Array[] = []
  let most = room.first
  let underWay = 0
  let asked: number | undefined

  function goOn() {
    while (waiting.length && underWay < most) {
      underWay += waiting[0]!.length
      send(waiting.shift()!)
    }
    if (underWay < most || asked !== undefined) return
    asked = performance.now()
    client.ping()
  }
  client.on('pong', () => {
    const took = performance.now() - (asked ?? 0)
    if (took < quick) most = Math.min(most * 2, room.most)
    if (took > slow) most = Math.max(most / 2, room.least)
    asked = undefined
    underWay = 0
    goOn()
  })

  let looking: NodeJS.Timeout
  function expectAnswer() {
    let heard = line.bytesRead
    looking = setInterval(() => {
      if (line.bytesRead > heard) client.emit('message', Buffer.from(answer), false)
      heard = line.bytesRead
    }, patience / 8)
  }
  client.on('message', (data, isBinary) => !isBinary && String(data) === answer && clearInterval(looking))
  client.on('close', () => clearInterval(looking))

  client.send = (data: Uint8Array | string, sent?: Sent | object) => {
    if (typeof data === 'string') {
      if (data === question) expectAnswer()
      return send(data, sent as Sent)
    }
    waiting.push(data)
    goOn()
    // The library hands over its next packet after this, and a heartbeat must not wait.
    if (typeof sent === 'function') process.nextTick(sent as Sent)
  }
}

/** For the library that keeps the connections. A client has so many milliseconds to answer a heartbeat. */
export const paced = (patience: number) =>
  class extends WebSocketServer {
    override handleUpgrade(
      request: IncomingMessage,
      line: Duplex,
      head: Buffer,
      done: (client: WebSocket, request: IncomingMessage) => void,
    ) {
      super.handleUpgrade(request, line, head, client => {
        pace(client, line as Socket, patience)
        done(client, request)
      })
    }
  }
