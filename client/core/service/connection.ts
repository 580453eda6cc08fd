import { signal } from '@preact/signals'
import { io } from 'socket.io-client'
import type { Answer, Method, Methods, Refusal, Write } from '../../../contract/index.ts'
import type { Outlook } from '../../../contract/outlook.ts'
import { followSchool } from '../device/clock.ts'
import { visited } from '../person/state.ts'
import { config } from './config.ts'
import { packets } from './packets.ts'
import { giveUpAll, lineBroke, pressed, ServiceError, sayAgain } from './press.ts'

/** The one connection to the service: who is signed in on it, and what is asked and written. It comes back by itself. */

const tokenKey = 'orbilane.signin'
/** A sign-in that the person has left, until the service has ended it. */
const leftKey = 'orbilane.left'
/** How long a call waits for the first connection, and for one that has broken. Most are back within seconds. */
const patience = { connecting: 15_000, offline: 2000 }

/** There is a connection, and the service has said who is signed in on it: another tab may have signed somebody else in. */
export const connected = signal(false)
/** The connection has broken or can't be made. Not so while the first one is on its way. */
export const offline = signal(false)
/** The signed-in account's id; null for nobody, undefined until the service has said. */
export const account = signal<string | null | undefined>(localStorage.getItem(tokenKey) ? undefined : null)

/** What this page has shown the service: another tab may have signed in anew since. */
let shown = localStorage.getItem(tokenKey)

export const socket = io(config.liveAddress || undefined, {
  path: '/live',
  parser: packets,
  transports: ['websocket'],
  auth: answer => {
    shown = localStorage.getItem(tokenKey)
    answer({ token: shown ?? undefined, zone: Intl.DateTimeFormat().resolvedOptions().timeZone })
  },
  reconnectionDelay: 500,
  reconnectionDelayMax: 5000,
  autoConnect: false,
})

/** Opens the connection. Before this, calls wait. */
export const connect = () => socket.connect()

/** The service has ended the sign-in, and nobody has signed out. */
export let hasEnded = false

socket.on('user', (id: string | null, token: string | null) => {
  hasEnded = !token && !!shown && localStorage.getItem(tokenKey) === shown
  if (token) localStorage.setItem(tokenKey, token)
  else if (hasEnded) localStorage.removeItem(tokenKey)
  shown = token
  become(id)
  connected.value = true
})

socket.on('clock', followSchool)

/** Forgets the sign-in on this device. The service ends it now, or once there is a line: until then messages come to the phone. */
export function leave() {
  const token = localStorage.getItem(tokenKey)
  if (token) localStorage.setItem(leftKey, token)
  localStorage.removeItem(tokenKey)
  if (socket.connected) endLeft()
  // A connection that is being made has the sign-in with it already.
  else if (socket.active) socket.disconnect().connect()
  become(null)
}

function endLeft() {
  const token = localStorage.getItem(leftKey)
  if (!token) return
  socket.emit('call', 'signOut', [token], (error: unknown) => {
    if (!error && localStorage.getItem(leftKey) === token) localStorage.removeItem(leftKey)
  })
}

function become(id: string | null) {
  const before = account.peek()
  account.value = id
  sayAgain(!before || before === id)
  if (before && !id) giveUpAll('You signed out before the school answered.')
}

// Signing in or out in another tab counts here too.
addEventListener('storage', event => {
  if (event.key === tokenKey) socket.disconnect().connect()
})
// The browser knows at once what a missing heartbeat tells after seconds.
addEventListener('offline', () => {
  socket.disconnect()
  offline.value = true
})
addEventListener('online', () => socket.connect())

// Calls and writes

export const noConnection = 'There is no connection to the school. Nothing was sent.'

/** Counts how often the person was told that others were first. What is on display is then asked for anew. */
export const overtaken = signal(0)

export const whenConnected = () =>
  new Promise<void>((resolve, reject) => {
    if (socket.connected) return resolve()
    const go = () => {
      clearTimeout(timer)
      resolve()
    }
    const giveUp = () => {
      socket.off('connect', go)
      reject(new ServiceError({ text: noConnection }, true))
    }
    const timer = setTimeout(giveUp, navigator.onLine ? patience[offline.peek() ? 'offline' : 'connecting'] : 0)
    socket.once('connect', go)
    // Somebody waits now: the next attempt, which may be seconds away, is made at once.
    if (navigator.onLine && offline.peek() && socket.io.engine.readyState === 'closed') socket.disconnect().connect()
  })

type How = Parameters<typeof pressed>[1]

async function ask<T>(event: 'call' | 'write', content: unknown[], how: How = {}): Promise<T> {
  const at = visited.peek()
  await whenConnected()
  return pressed(
    (press, answer) =>
      socket.emit(event, ...content, press, at, (error: Refusal | null, result: T) => {
        if (error?.overtaken) overtaken.value++
        answer(error, result)
      }),
    how,
  )
}

export type Call = <M extends Method>(method: M, ...args: Parameters<Methods[M]>) => Promise<Answer<M>>

const calling =
  (how?: How): Call =>
  (method, ...args) =>
    ask('call', [method, args], how)

/** Calls a method of the service. */
export const call = calling()

/** The same for what a screen asks or tells by itself: whoever has pressed something meanwhile is told nothing of it. */
export const question = calling({ byItself: true })

/** The same for what was pressed earlier, and kept until now. Whoever keeps it sends it anew after a break. */
export const callSince = (earlier: NonNullable<How['earlier']>) => calling({ byItself: true, earlier })

/** What a call would do. Nothing is done. */
export const outlookOn = <M extends Method>(method: M, ...args: Parameters<Methods[M]>): Promise<Outlook<Answer<M>>> =>
  ask('call', [method, args], { seen: '' }).then(
    () => {
      throw new Error('The school’s service did this without showing it first.')
    },
    error => {
      if (error instanceof ServiceError && error.outlook) return error.outlook as Outlook<Answer<M>>
      throw error
    },
  )

/** Does it as it was shown. Where something else would happen by now, nothing is done: the error brings the new outlook. */
export const callAsSeen = ({ mark }: Pick<Outlook, 'mark'>) => calling({ seen: mark })

/** Writes a record of a collection directly. */
export const write = (collection: string, change: Write, how?: How): Promise<void> =>
  ask('write', [collection, change], how)

/** What is asked for anew with each connection, before anybody hears that there is one. */
export const renewals = new Set<() => void>()

socket.on('connect', () => {
  endLeft()
  for (const renew of renewals) renew()
  offline.value = false
})

socket.on('connect_error', () => {
  offline.value = true
})

socket.on('disconnect', reason => {
  connected.value = false
  // What either side ends on purpose is made anew at once.
  if (!reason.startsWith('io ')) offline.value = true
  lineBroke()
  // A service that ends the connection itself expects the client to decide; ours always wants it back.
  if (reason === 'io server disconnect') setTimeout(connect, 500)
})
