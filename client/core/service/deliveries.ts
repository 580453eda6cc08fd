import { batch, type ReadonlySignal, signal } from '@preact/signals'
import type { Publication, Publications } from '../../../contract/index.ts'
import { visited } from '../person/state.ts'
import { deliver, keepOnly } from './caches.ts'
import { renewals, socket } from './connection.ts'

/** The records that the service delivers for as long as they are subscribed. After a break it delivers all of them anew. */

export interface Subscription {
  /** The other school that it is about. */
  at: string | undefined
  /** Everything it selects has arrived, or the service has refused it. */
  ready: ReadonlySignal<boolean>
  /** Why the service doesn't deliver it. */
  refusal: ReadonlySignal<string | undefined>
  /** Asks anew for what was refused. */
  again(): void
  release(): void
}

interface Open {
  ask(): void
  answered(refusal: string | undefined): void
}

const open = new Map<number, Open>()
let numbers = 0

export function subscribe<P extends Publication>(name: P, ...args: Parameters<Publications[P]>): Subscription {
  const number = ++numbers
  const at = visited.peek()
  const ready = signal(false)
  const refusal = signal<string | undefined>(undefined)
  const ask = () => socket.emit('subscribe', number, name, args, at)
  const end = () => socket.connected && socket.emit('unsubscribe', number)
  open.set(number, {
    ask,
    answered(why) {
      if (why !== undefined) console.warn('Refused:', name, args, why)
      refusal.value = why
      ready.value = true
    },
  })
  if (socket.connected) ask()
  return {
    at,
    ready,
    refusal,
    again() {
      if (refusal.peek() === undefined) return
      ready.value = false
      refusal.value = undefined
      if (end()) ask()
    },
    release() {
      open.delete(number)
      end()
    },
  }
}

/** Subscriptions that have yet to answer since the connection came back, and the ids of all that arrived meanwhile. */
let awaited: Set<number> | undefined
let arrived = new Map<string, Set<string>>()

renewals.add(() => {
  // The person's own records come as number 0.
  awaited = new Set([0, ...open.keys()])
  arrived = new Map()
  for (const { ask } of open.values()) ask()
})

socket.on('docs', (deliveries: [collection: string, put: { _id: string }[], drop: string[]][]) => {
  batch(() => {
    for (const [collection, put, drop] of deliveries) {
      deliver(collection, put, drop)
      if (!awaited) continue
      const ids = arrived.get(collection) ?? new Set()
      arrived.set(collection, ids)
      for (const record of put) ids.add(record._id)
      for (const id of drop) ids.delete(id)
    }
  })
})

function answered(number: number, refusal?: string) {
  open.get(number)?.answered(refusal)
  awaited?.delete(number)
  if (awaited?.size !== 0) return
  awaited = undefined
  batch(() => keepOnly(arrived))
}
socket.on('ready', answered)
socket.on('refused', answered)
