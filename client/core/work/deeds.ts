import { effect, untracked } from '@preact/signals'
import type { Method, Methods } from '../../../contract/index.ts'
import { account, callSince, connected } from '../service/connection.ts'
import { DeviceStore } from '../service/deviceStore.ts'
import { newId } from '../service/ids.ts'
import { ServiceError, toBeSent } from '../service/press.ts'
import { tell, textOf, toast } from './notices.ts'

/**
 * What has happened has happened, with a line or without: a child has got on the bus, or a payment was taken. The device keeps it
 * with its time until the school has it, and sends it by itself, whatever page or day it is by then.
 */

/** What pages leave on the device: these, and what people have entered and pressed. It goes with the sign-out. */
export const device = new DeviceStore('Entries')

interface Deed<M extends Method> {
  method: M
  args: Parameters<Methods[M]>
  /** The id of whom or what it is about, and the name. */
  about: string
  name: string
  /** In a few words. */
  what: string
  /** Said once the school has it, wherever the person is by then. */
  done?: string
}

interface Kept<M extends Method = Method> extends Deed<M> {
  /** The number of its press. */
  _id: string
  person: string
  dt: number
}

const own = (more: object = {}) =>
  device.find({ ...more, person: account.value, method: { $exists: true } }, { sort: { dt: 1 } }) as unknown as Kept[]

/** What the school doesn't have yet. */
export const unsentOf = <M extends Method>(method: M, about: string | undefined) =>
  own({ about }).filter((deed): deed is Kept<M> => deed.method === method)

const onTheirWay = new Set<string>()

/** It has not happened after all. It may have arrived, or may yet, from this tab or another: the school is told so, by a deed in its turn. */
export async function takeBack<M extends Method>(
  { _id, about, name, what }: Pick<Kept, '_id' | 'about' | 'name' | 'what'>,
  method: M,
  ...args: Parameters<Methods[M]>
) {
  const told = keepDeed({ method, args, about, name, what: `Take back ${what}` }, 0)
  await Promise.all([told, device.remove(_id)])
}

/** Answers whether the school has decided. What it refuses is thrown to whoever still waits for that, and told otherwise. */
async function send({ _id, person, dt, method, args, name, what, done }: Kept, isAwaited = () => false) {
  onTheirWay.add(_id)
  try {
    if (await device.isGone(_id)) {
      void device.remove(_id)
      return true
    }
    if (!connected.peek() || account.peek() !== person) return false
    await callSince({ number: _id, since: dt })(method, ...args)
  } catch (error) {
    // A sign-in that has ended says nothing about what was done before.
    if ((error instanceof ServiceError && error.lost) || account.peek() !== person) return false
    const isTakenBack = !device.findOne(_id)
    void device.remove(_id)
    if (isAwaited()) throw error
    if (!isTakenBack) void tell('This was not recorded', `${what}: ${textOf(error)}`, name)
    return true
  } finally {
    onTheirWay.delete(_id)
  }
  void device.remove(_id)
  if (done) toast.success(done, 'Success!')
  return true
}

/** One after the other, as each still stands: it may be taken back until then. */
async function sendAll() {
  const next = own().find(deed => !onTheirWay.has(deed._id))
  if (next && (await send(next))) await sendAll()
}

effect(() => {
  toBeSent.value = own().length
})
effect(() => {
  if (connected.value && device.loaded.value && account.value) untracked(sendAll)
})

/** Answers whether the school has it after so many milliseconds: nobody waits longer before going on to the next. */
export async function keepDeed<M extends Method>(deed: Deed<M>, patience = 4000) {
  const kept = { ...deed, _id: newId(), person: account.peek()!, dt: Date.now() }
  await device.insert(kept)
  if (!connected.peek()) return false
  let isAwaited = patience > 0
  const answer = send(kept as unknown as Kept, () => isAwaited)
  try {
    return await Promise.race([answer, new Promise<false>(resolve => setTimeout(resolve, patience, false))])
  } finally {
    isAwaited = false
  }
}
