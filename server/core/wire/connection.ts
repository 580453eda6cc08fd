import type { Socket } from 'socket.io'
import { staff, type Who } from '../../../contract/access.ts'
import { Accounts, RoleRecords } from '../../../contract/accounts/kinds.ts'
import { type Cache, collections } from '../../../contract/collections.ts'
import { isId } from '../../../contract/ids.ts'
import type { Refusal, Write } from '../../../contract/index.ts'
import { Notices } from '../../../contract/messages/kinds.ts'
import { countingBefore } from '../../../contract/outlook.ts'
import type { Records } from '../records/records.ts'
import type { ChangedIds, Store } from '../records/store.ts'
import { type Context, contextOf } from '../rights/access.ts'
import { seenIn } from '../rights/reads.ts'
import { log, Overtaken, Refused, wrong } from '../rights/refusals.ts'
import { writeDirectly } from '../rights/writes.ts'
import { deviceOf } from '../signIn/devices.ts'
import { atOnce, countSize } from '../signIn/limits.ts'
import { hashToken } from '../signIn/passwords.ts'
import {
  addSignIn,
  changeSignIns,
  holderOf,
  isSignedIn,
  noteVisit,
  prolongSignIn,
  wasHereToday,
} from '../signIn/signIns.ts'
import { checkedArguments } from './arguments.ts'
import { gather, type Hub } from './hub.ts'
import { Audience, records, type Selecting } from './live.ts'
import { outlookOf, Unseen } from './outlook.ts'
import { assertPlain } from './plain.ts'
import { isLate, Late, noteOutcome, type Outcome, outcomeOf, type Press, pressOf } from './press.ts'
import type { Service } from './service.ts'

/** Pages need a few dozen at once. What goes beyond is a mistake or an attack. */
const most = { subscriptions: 200, waiting: 2000 }

/** How many characters one asker may have kept, at once and in a day. Nobody's work comes near it; all records are in memory. */
const mostKept = {
  staff: { atOnce: 20_000_000, inDay: 500_000_000 },
  family: { atOnce: 300_000, inDay: 5_000_000 },
  visitors: { atOnce: 300_000, inDay: 50_000_000 },
}

/**
 * Hashing passwords is slow. Whoever asks for much of it waits for himself, and then for those at his address; but a school
 * that makes its ids together doesn't hold up who is only signing in there.
 */
const inLine = { ofConnection: atOnce(1), ofAddress: atOnce(3) }

const events: unknown[] = ['call', 'write', 'subscribe', 'unsubscribe']

/** The parser lets anything pass: the name "disconnect", and names and lengths that end the process when dispatched. */
const isEvent = (packet: unknown[]) => events.includes(packet[0]) && packet.length <= 6

/** The presses that are being worked on, on whichever connection they came. */
const underWay = new Map<string, Promise<unknown>>()

const caches = new Map<unknown, Cache>(Object.entries(collections).map(([cache, name]) => [name, cache as Cache]))

const unknown = (name: unknown) =>
  wrong(`The server knows no ${typeof name === 'string' && name.length < 100 ? name : 'such thing'}.`)

/** One client's connection: who it is signed in as, what it has subscribed, and its questions answered in turn. */
export class Connection {
  userId: string | undefined
  /** The hash of the token that this connection goes by. */
  #signIn: string | undefined
  /** By which the push service knows the client's phone. */
  #pushId: string | undefined
  /** The sign-in that the present change opens. */
  #opening: string | undefined
  /** When the present change was asked for. What happens on the spot, such as a hand-over, happened then. */
  pressedAt = new Date()
  /** The number of the press that asks for it. */
  press: string | undefined
  /** Whoever asks for the present change has decided that what was charged before counts towards what comes beside it. */
  countsBefore = false
  readonly #audience: Audience
  readonly #unheard: ChangedIds[] = []
  /** How much of its work stands in line. */
  #waiting = 0

  constructor(
    readonly socket: Socket,
    readonly store: Store,
    readonly service: Service,
    readonly hub: Hub,
  ) {
    this.#audience = new Audience(store, {
      deliver: deliveries => this.#send('docs', deliveries),
      answer: (number, refusal) => (refusal ? this.#send('refused', number, refusal) : this.#send('ready', number)),
    })
    const { token } = socket.handshake.auth as { token?: unknown }
    const known = typeof token === 'string' ? holderOf(this.store, token) : undefined
    this.#become(known, known && (token as string))
    void this.#prolongSignIn()
    this.#audience.hold(0, this.#own)
    if (known && !wasHereToday(store.get(Accounts, known)))
      store.change(() => noteVisit(store, known)).catch(console.error)

    socket.use((packet, next) => (isEvent(packet) ? next() : socket.disconnect(true)))
    // After these come the press and the visited school, which may be left out, and the function that gives the answer.
    socket.on('call', (name: unknown, args: unknown, ...rest: unknown[]) =>
      this.#inTurn(name, () => this.#answer(name, args, rest, press => this.#call(name, args, rest[1], press))),
    )
    socket.on('write', (cache: unknown, write: unknown, ...rest: unknown[]) =>
      this.#inTurn(cache, () => this.#answer(cache, write, rest, press => this.#write(cache, write, rest[1], press))),
    )
    socket.on('subscribe', (number: unknown, name: unknown, args: unknown, visited: unknown) =>
      this.#inTurn(name, () => this.#subscribe(number, name, args, visited)),
    )
    socket.on('unsubscribe', (number: unknown) =>
      this.#inTurn('unsubscribe', () => isSubscription(number) && this.#audience.release(number)),
    )
    socket.on('disconnect', () => hub.remove(this))
    socket.emit('clock', new Date(), Intl.DateTimeFormat().resolvedOptions().timeZone)
    hub.add(this)
  }

  /** The time zone that the client says it is in. */
  get zone() {
    const { zone } = this.socket.handshake.auth as { zone?: unknown }
    return typeof zone === 'string' ? zone : undefined
  }

  /** Where the client is, as far as the network tells. */
  get address() {
    return this.socket.handshake.address
  }

  get device() {
    return deviceOf(this.socket.request)
  }

  #inTurn(asked: unknown, work: () => void) {
    if (this.#waiting >= most.waiting) return void this.socket.disconnect(true)
    // Made-up names share one line: a line for each would get their sender a turn for each.
    const isKnown = [this.service.methods, this.service.publications, caches].some(names => names.has(asked))
    this.#waiting++
    this.hub.inTurn(this, isKnown ? asked : undefined, () => {
      this.#waiting--
      this.#orEnd(work)
    })
  }

  /** What goes wrong here ends this connection and nothing else. Its client begins anew. */
  #orEnd(work: () => void) {
    try {
      work()
    } catch (error) {
      console.error(error)
      this.socket.disconnect(true)
    }
  }

  /** Nothing leaves that rests on a change which the disk may yet lose. */
  #whenKept(tell: () => void) {
    this.store.whenKept(() => this.#orEnd(tell))
  }

  #send(event: string, ...content: unknown[]) {
    this.#whenKept(() => this.socket.emit(event, ...content))
  }

  // Who asks

  /** Signs this connection in. The token that its client gets lets later connections carry on. */
  signIn(userId: string) {
    const token = addSignIn(this.store, userId, this.#pushId)
    this.#opening = token
    this.store.afterwards(() => this.#become(userId, token))
  }

  /**
   * Signs out whoever uses this connection's token, here and on its next visit, or one that the client has left without a line.
   * Every connection that went by it hears of it.
   */
  signOut(token?: string) {
    const userId = token ? holderOf(this.store, token) : this.userId
    const hash = token ? hashToken(token) : this.#signIn
    if (userId) changeSignIns(this.store, userId, all => all.filter(each => each.hash !== hash))
  }

  /** Ends what was opened elsewhere as the same person. */
  signOutElsewhere() {
    if (this.userId) changeSignIns(this.store, this.userId, all => all.filter(each => each.hash === this.#signIn))
  }

  /** What goes to the phone of who is signed in here, now or later, goes by this id. */
  reachAt(pushId: string) {
    this.store.afterwards(() => {
      this.#pushId = pushId
      return this.#prolongSignIn()
    })
  }

  async #prolongSignIn() {
    if (this.userId) await prolongSignIn(this.store, this.userId, this.#signIn, this.#pushId).catch(console.error)
  }

  /** Whether this person's press has changed what it was to change. */
  wasDone(press: string) {
    const outcome = outcomeOf(this.store, press)
    return !!outcome && outcome.by === this.userId && !outcome.refusal
  }

  /** For within a change: this person's press does nothing any more, should it still be on its way. */
  settle(press: string) {
    const { by = this.userId! } = outcomeOf(this.store, press) ?? {}
    if (by !== this.userId) throw new Refused()
    noteOutcome(this.store, press, { by })
  }

  #become(userId: string | undefined, token: string | undefined) {
    this.userId = userId
    this.#signIn = token && hashToken(token)
    this.#send('user', userId ?? null, token ?? null)
    this.#audience.renew()
  }

  /** Age, a new password and the end of the account each end a sign-in. */
  #checkSignIn() {
    if (this.userId && !isSignedIn(this.store, this.userId, this.#signIn)) this.#become(undefined, undefined)
  }

  /** What only an operator may ask concerns all schools. */
  #context(from: Records, who: Who, school?: string, ofAll = !who.length): Context {
    const context = contextOf(from, this.service.rules, this, school, ofAll)
    if (!context.is(who)) throw new Refused()
    return context
  }

  // What changes

  note(changed: ChangedIds) {
    this.#unheard.push(changed)
  }

  renew() {
    this.#inTurn(undefined, () => this.#audience.renew())
  }

  /** Tells of all that has changed since last time. */
  catchUp() {
    this.hub.spread()
    const [first, ...later] = this.#unheard.splice(0)
    if (!first) return
    const changed = later.length ? [first, ...later].reduce(gather, new Map()) : first
    this.#orEnd(() => {
      this.#checkSignIn()
      this.#audience.hear(changed)
    })
  }

  // What is asked

  async #answer(asked: unknown, said: unknown, rest: unknown[], work: (press?: Press) => Promise<unknown>) {
    const answer = rest.pop()
    const reply = (error: Refusal | null, result?: unknown) =>
      this.#inTurn(asked, () => {
        this.catchUp()
        if (typeof answer === 'function') this.#whenKept(() => answer(error, result))
      })
    try {
      this.#checkSignIn()
      void this.#prolongSignIn()
      reply(null, rest.length ? await this.#once(pressOf(rest[0], this.userId, [asked, said]), work) : await work())
    } catch (error) {
      log(error)
      if (error instanceof Refused) return reply(refusalOf(error))
      reply({
        text: 'Something went wrong at the school’s server. Please look whether it was saved before trying again.',
      })
    }
  }

  /** Does what was pressed, or answers as before when it was done and only the answer was lost. */
  async #once(press: Press, work: (press: Press) => Promise<unknown>) {
    const { number } = press
    while (underWay.has(number)) await underWay.get(number)!.catch(() => {})
    const before = outcomeOf(this.store, number)
    if (before) return this.#again(before, press)
    const doing = work(press)
    underWay.set(number, doing)
    try {
      return await doing
    } catch (error) {
      // Some are refused once their change is kept, as a payment that has to be returned.
      if (error instanceof Refused && outcomeOf(this.store, number))
        await this.store.change(() => noteOutcome(this.store, number, { by: press.by, refusal: refusalOf(error) }))
      throw error
    } finally {
      underWay.delete(number)
    }
  }

  #again({ by, token, result, refusal }: Outcome, press: Press) {
    const heir = token && holderOf(this.store, token)
    if (press.by !== by && (!heir || this.userId !== heir)) throw new Refused()
    if (heir && !this.userId) this.#become(heir, token)
    if (refusal) throw new Refused(refusal.text, refusal.refused)
    return result
  }

  /** A change that came as so many characters, and with it on the disk what came of the press. */
  #change(
    size: number,
    press: Press | undefined,
    who: Who,
    asking: () => Context,
    work: (context: Context) => unknown,
  ) {
    const change = this.store.change(() => {
      this.#opening = undefined
      this.pressedAt = press?.at ?? new Date()
      this.press = press?.number
      this.countsBefore = !!press?.seen?.startsWith(countingBefore)
      const context = asking()
      const result = work(context)
      if (this.store.hasActed) this.#count(size)
      if (press?.seen !== undefined) {
        const unseen = outlookOf(this.store, context, this.service.owes, result, who)
        if (unseen.outlook.mark !== press.seen) throw unseen
      }
      if (press && this.store.hasActed && isLate(press)) throw new Late()
      if (press && this.store.hasActed)
        noteOutcome(this.store, press.number, { by: press.by, token: this.#opening, result })
      return result
    })
    return change.catch(async error => {
      if (error instanceof Unseen) await error.complete()
      throw error
    })
  }

  /** Each record takes some room, however little it says. */
  #count(size: number) {
    const { is } = this.#context(this.store, 'anyone')
    const { atOnce, inDay } = mostKept[is(staff) ? 'staff' : this.userId ? 'family' : 'visitors']
    if (size > atOnce) throw wrong(`This is too long: at most ${atOnce} characters are kept at once.`)
    countSize(`kept for ${this.userId ?? this.address}`, size + 1000, inDay)
  }

  async #call(name: unknown, given: unknown, visited: unknown, press?: Press) {
    const method = this.service.methods.get(name)
    if (!method) throw unknown(name)
    const { handler, declared } = method
    this.#context(this.store, handler.who)
    const size = assertPlain(given)
    const { args, school = codeIn(visited) } = checkedArguments(declared, given)
    const asking = () => this.#context(this.store, handler.who, school)
    const asker = this.userId
    const run =
      'run' in handler
        ? (context: Context) => handler.run(context, ...args)
        : await this.#prepared(() => handler.prepare(asking(), ...args))
    this.#checkSignIn()
    // What was prepared for one person isn't done for the next.
    if (asker && this.userId && this.userId !== asker) throw new Refused()
    return this.#change(size, press, handler.who, asking, context => seenIn(context, run(context)))
  }

  #prepared<T>(prepare: () => Promise<T>) {
    this.#waiting++
    const unlessGone = () => (this.socket.disconnected ? Promise.reject(new Refused()) : prepare())
    const here = `${this.address}${this.userId ? ', signed in' : ''}`
    return inLine.ofConnection(this, () => inLine.ofAddress(here, unlessGone)).finally(() => this.#waiting--)
  }

  async #write(collection: unknown, write: unknown, visited: unknown, press?: Press) {
    const cache = caches.get(collection)
    if (!cache) throw unknown(collection)
    const size = assertPlain(write)
    const school = codeIn(visited)
    const asking = () => this.#context(this.store, 'anyone', school, true)
    await this.#change(size, press, staff, asking, context => writeDirectly(context, cache, write as Write))
  }

  #subscribe(number: unknown, name: unknown, args: unknown, visited: unknown) {
    if (!isSubscription(number)) return
    this.#checkSignIn()
    if (this.#audience.size > most.subscriptions) this.#send('refused', number, 'Too much is subscribed at once.')
    else this.#audience.hold(number, this.#publication(name, args, visited))
  }

  /** A subscription stays, refused or not, so it keeps only arguments that have passed: the others may be megabytes. */
  #publication(name: unknown, given: unknown, visited: unknown): Selecting {
    try {
      const { handler, declared } = this.service.publications.get(name) ?? {}
      if (!declared || !handler || !('run' in handler)) throw unknown(name)
      assertPlain(given)
      const { args, school = codeIn(visited) } = checkedArguments(declared, given)
      return from => {
        const context = this.#context(from, handler.who, school)
        return { context, queries: handler.run(context, ...args) }
      }
    } catch (error) {
      if (!(error instanceof Refused)) throw error
      return refusing(error.message)
    }
  }

  /** What everybody holds without asking. */
  #own: Selecting = from => {
    const { userId } = this
    const context = this.#context(from, 'anyone')
    const open = { open: true }
    const queries = userId
      ? [
          records(Accounts, { _id: userId }, open),
          ...(context.asker.role ? [records(RoleRecords, { userId }, open)] : []),
          records(Notices, { userId, read: false }, open),
        ]
      : []
    return { context, queries }
  }
}

const refusalOf = (error: Refused): Refusal => ({
  text: error.message,
  refused: error.refused,
  overtaken: error instanceof Overtaken,
  late: error instanceof Late,
  ...(error instanceof Unseen && { outlook: error.outlook }),
})

/** The text may quote what was sent. A slice of it would keep the whole alive. */
function refusing(text: string): Selecting {
  const beginning = structuredClone(text.slice(0, 300))
  return () => {
    throw wrong(beginning)
  }
}

function codeIn(visited: unknown) {
  if (visited === undefined || visited === null) return undefined
  if (!isId(visited)) throw wrong('This is not the code of a school.')
  return visited
}

const isSubscription = (number: unknown): number is number => Number.isInteger(number) && (number as number) > 0
