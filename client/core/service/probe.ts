import { computed, signal } from '@preact/signals'
import { connected, question } from './connection.ts'

const slow = signal(false)

/** How strong the connection is: 0 for none, 1 for a slow one, 2 for a good one. */
export const strength = computed(() => (connected.value ? (slow.value ? 1 : 2) : 0))

const longest = 1000

/** Asks for a sign of life now and then, for as long as the page lives. */
export const startProbe = () =>
  setInterval(async () => {
    if (!connected.value) return
    try {
      slow.value = Date.now() - (await question('connectivity.ping', Date.now())) > longest
    } catch {
      // A connection that broke shows by itself.
    }
  }, 5000)
