import { useEffect, useMemo } from 'preact/hooks'
import type { Publication, Publications } from '../../../contract/index.ts'
import { visited } from '../person/state.ts'
import type { Asked, NotYetKnown } from './answers.ts'
import { type Subscription, subscribe } from './deliveries.ts'

const minutes = 60_000

interface Shared extends Subscription {
  /** When somebody last needed it, and how many parts of the page do now. */
  asked: number
  shown: number
}

/**
 * Keeps subscriptions open beyond the screen that asked for them, so that moving between screens fetches nothing again:
 * the most recent ones, for a while. Those of a screen on display are never dropped, nor what a page still waits for.
 */
export class SubscriptionManager {
  readonly #all = new Map<string, Shared>()

  constructor(
    readonly limit = 10,
    readonly expiry = 5 * minutes,
  ) {}

  subscribe<P extends Publication>(name: P, ...args: Parameters<Publications[P]>): Shared {
    const key = JSON.stringify([name, args, visited.value])
    const one = this.#all.get(key) ?? { ...subscribe(name, ...args), asked: 0, shown: 0 }
    one.asked = Date.now()
    this.#all.delete(key)
    this.#all.set(key, one)
    this.tidy()
    return one
  }

  /** Marks a subscription as needed by a screen on display, until the function it returns is called. */
  show(one: Shared): () => void {
    one.shown++
    return () => {
      one.shown--
      one.asked = Date.now()
      this.tidy()
    }
  }

  /** Of what nobody needs now, drops what is of another school or too old, then the least recent beyond the limit. */
  tidy() {
    const now = Date.now()
    const idle = [...this.#all].filter(([, one]) => !one.shown && one.ready.peek())
    let spare = idle.length - this.limit
    for (const [key, one] of idle) {
      if (one.at === visited.peek() && now - one.asked <= this.expiry && spare <= 0) continue
      one.release()
      this.#all.delete(key)
      spare--
    }
  }

  clear() {
    for (const one of this.#all.values()) one.release()
    this.#all.clear()
  }
}

export const Subs = new SubscriptionManager()

setInterval(() => Subs.tidy(), minutes)

export interface Subscribed extends Asked {
  /** It has arrived, or was refused. */
  ready: boolean
}

/**
 * Subscribes what a screen needs for as long as it is on display; `<Missing of={…}>` tells people how it stands. An
 * argument that isn't known yet (undefined) leaves the subscription for later.
 */
export function useSubscription<P extends Publication>(
  name: P,
  ...args: NotYetKnown<Parameters<Publications[P]>>
): Subscribed {
  const isAsked = !args.some(arg => arg === undefined)
  const subscription = isAsked ? Subs.subscribe(name, ...(args as Parameters<Publications[P]>)) : undefined
  // While drawing: what the rest of the page subscribes must not push it out.
  const leave = useMemo(() => subscription && Subs.show(subscription), [subscription])
  useEffect(() => leave, [leave])
  const ready = !!subscription?.ready.value
  return { ready, busy: isAsked && !ready, error: subscription?.refusal.value, again: () => subscription?.again() }
}
