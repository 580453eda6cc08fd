/*
 * Opens a socket to a running school, optionally signs a person in, and keeps a local copy of the
 * records that the server delivers. Calls and writes resolve with either an error or a result, so
 * a refusal is a value to compare and not an exception.
 */
import { io } from 'socket.io-client'
import { packets } from '../client/core/service/packets.ts'
import type { School } from './server.ts'

/** Speaks to the server as any program could, past the application and its compiler. */
export async function connectTo(school: Pick<School, 'address'>, person?: string | { token: string }) {
  // An object goes along with the connection itself, while a name signs in by a call once the
  // server is ready.
  const auth = typeof person === 'object' ? person : {}
  const socket = io(school.address, { path: '/live', parser: packets, transports: ['websocket'], forceNew: true, auth })
  const documents = new Map<string, Record<string, unknown>>()
  socket.on('docs', (deliveries: [string, { _id: string }[], string[]][]) => {
    for (const [collection, put, drop] of deliveries) {
      // The collection is part of the key, so equal ids in two collections don't overwrite each
      // other.
      for (const record of put) documents.set(`${collection} ${record._id}`, record)
      for (const id of drop) documents.delete(`${collection} ${id}`)
    }
  })
  const ask = (event: 'call' | 'write', ...content: unknown[]) =>
    new Promise<{ error?: { text: string; refused?: boolean }; result?: unknown }>(resolve =>
      socket.emit(event, ...content, (error: { text: string } | null, result: unknown) =>
        resolve(error ? { error } : { result }),
      ),
    )
  await new Promise(resolve => socket.once('ready', resolve))
  const call = (method: string, ...args: unknown[]) => ask('call', method, args)
  if (typeof person === 'string') await call('signIn', person, 'orbilane')
  let numbers = 0
  return {
    socket,
    documents,
    call,
    write: (collection: string, change: unknown) => ask('write', collection, change),
    /** Whether the server grants the subscription, once it has sent everything. */
    subscribe: (name: string, ...args: unknown[]) =>
      new Promise<boolean>(resolve => {
        // Answers carry this number, which keeps subscriptions that run side by side apart.
        const number = ++numbers
        socket.on('ready', answered => answered === number && resolve(true))
        socket.on('refused', answered => answered === number && resolve(false))
        socket.emit('subscribe', number, name, args)
      }),
    close: () => socket.disconnect(),
  }
}
