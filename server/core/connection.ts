import type { Socket } from 'socket.io'
import { may } from '../../contract/access.ts'
import { type Cache, collections } from '../../contract/collections.ts'
import { type Method, methods, type Publication, publications, type Refusal, type Write } from '../../contract/index.ts'
import { type Context, contextOf, type Handler, Refused, wrong } from './access.ts'
import { checkedArguments } from './arguments.ts'
import { Audience, type Query } from './live.ts'
import { hashToken, newToken, servicesOf } from './passwords.ts'
import { assertPlain } from './plain.ts'
import type { Changed, Store } from './store.ts'
import { type WriteRules, writeDirectly } from './writes.ts'

export type AnyHandler = Handler<any[], any>

const named = (handlers: Record<string, AnyHandler>, name: unknown) =>
  typeof name === 'string' && Object.hasOwn(handlers, name) ? handlers[name] : undefined

/** Pages need a few dozen at once, and people use a few devices. What goes beyond is a mistake or an attack. */
const most = { subscriptions: 200, signIns: 50 }

/** One client's connection: who it is signed in as, what it has subscribed, and its questions answered in turn. */
export class Connection {
  userId: string | undefined
  /** The hash of the token that this connection goes by. */
  #signIn: string | undefined
  readonly #subscribed = new Map<number, { name: unknown; args: unknown }>()
  readonly #audience: Audience

  constructor(
    readonly socket: Socket,
    readonly store: Store,
    readonly features: {
      methods: Record<string, AnyHandler>
      publications: Record<string, AnyHandler>
      writes: WriteRules
    },
  ) {
    this.#audience = new Audience(deliveries => socket.emit('docs', deliveries))
    const { token } = socket.handshake.auth as { token?: unknown }
    const known = typeof token === 'string' ? this.#holderOf(token) : undefined
    this.#become(known, known && (token as string))

    socket.on('call', (name: unknown, args: unknown, answer: unknown) =>
      this.#answer(answer, () => this.#call(name, args)),
    )
    socket.on('write', (collection: unknown, write: unknown, answer: unknown) =>
      this.#answer(answer, () => this.#write(collection, write)),
    )
    socket.on('subscribe', (number: number, name: unknown, args: unknown) => this.#subscribe(number, name, args))
    socket.on('unsubscribe', (number: number) => {
      this.#subscribed.delete(number)
      this.#audience.release(number)
    })
  }

  /** Where the client is, as far as the network tells. */
  get address() {
    return this.socket.handshake.address
  }

  #context = () => contextOf(this.store, this)

  #holderOf = (token: string) => this.store.first('Users', { 'services.signIns.hash': hashToken(token) })?._id

  /** Signs this connection in. The token that its client gets lets later connections carry on. */
  async signIn(userId: string) {
    const token = newToken()
    await this.store.change(() => {
      const before = servicesOf(this.store.get('Users', userId)).signIns ?? []
      const signIns = [...before, { hash: hashToken(token), since: new Date() }].slice(-most.signIns)
      this.store.update('Users', userId, { set: { 'services.signIns': signIns } })
    })
    this.#become(userId, token)
  }

  /** Signs out whoever uses this connection's token, here and on its next visit. */
  async signOut() {
    const user = this.store.get('Users', this.userId)
    if (!user) return this.#become(undefined, undefined)
    const others = servicesOf(user).signIns?.filter(each => each.hash !== this.#signIn)
    // Every connection that went by the token hears of it, this one too.
    await this.store.change(() => this.store.update('Users', user._id, { set: { 'services.signIns': others ?? [] } }))
  }

  /** Ends what was opened elsewhere as the same person. */
  async signOutElsewhere() {
    const { signIns } = servicesOf(this.store.get('Users', this.userId))
    const mine = signIns?.filter(each => each.hash === this.#signIn)
    await this.store.change(() => this.store.update('Users', this.userId!, { set: { 'services.signIns': mine } }))
  }

  #become(userId: string | undefined, token: string | undefined) {
    this.userId = userId
    this.#signIn = token && hashToken(token)
    this.socket.emit('user', userId ?? null, token ?? null)
    this.refresh()
  }

  /** Selects everything anew: who asks, or what that person may see, has changed. */
  refresh() {
    const own: Query[] = this.userId
      ? [
          { cache: 'Users', selector: { _id: this.userId }, open: true },
          { cache: 'UsrRole', selector: { userId: this.userId }, open: true },
          { cache: 'Notifications', selector: { userId: this.userId, read: false }, open: true },
        ]
      : []
    this.#audience.hold(0, own, this.#context())
    this.socket.emit('ready', 0)
    for (const [number, { name, args }] of this.#subscribed) this.#select(number, name, args)
  }

  /** Takes notice of changes. They are made, whatever happens here: who can't be told begins anew. */
  hear(changes: Changed[]) {
    try {
      this.#hear(changes)
    } catch (error) {
      console.error(error)
      this.socket.disconnect(true)
    }
  }

  #hear(changes: Changed[]) {
    const mine = changes.some(
      ({ cache, before, after }) =>
        (cache === 'Users' && (after ?? before)!._id === this.userId) ||
        (cache === 'UsrRole' && ((after ?? before) as { userId?: string }).userId === this.userId),
    )
    if (!mine) return this.#audience.hear(changes)
    const { signIns = [] } = servicesOf(this.store.get('Users', this.userId))
    // A new password, or the end of the account, ends what was opened with the old one.
    if (signIns.some(each => each.hash === this.#signIn)) this.refresh()
    else this.#become(undefined, undefined)
  }

  async #answer(answer: unknown, work: () => unknown) {
    if (typeof answer !== 'function') answer = () => {}
    const reply = answer as (error: Refusal | null, result?: unknown) => void
    try {
      reply(null, await work())
    } catch (error) {
      if (error instanceof Refused) return reply({ text: error.message, refused: error.refused })
      console.error(error)
      reply({
        text: 'Something went wrong at the school’s server. Please look whether it was saved before trying again.',
      })
    }
  }

  async #call(name: unknown, args: unknown) {
    const method = named(this.features.methods, name)
    if (!method) throw wrong(`The server knows no ${JSON.stringify(name)}.`)
    return this.#run(method, args, context =>
      this.store.change(() => method.run(context, ...checkedArguments(methods[name as Method], args).args)),
    )
  }

  #run<T>(handler: AnyHandler, args: unknown, work: (context: Context) => T): T {
    if (!Array.isArray(args)) throw wrong('The arguments have to be a list.')
    assertPlain(args)
    const context = this.#context()
    if (!may(context.asker.roles, handler.who)) throw new Refused()
    return work(context)
  }

  async #write(collection: unknown, write: unknown) {
    assertPlain(write)
    const cache = (Object.keys(collections) as Cache[]).find(each => collections[each] === collection)
    if (!cache) throw wrong(`The server knows no ${JSON.stringify(collection)}.`)
    await this.store.change(() => writeDirectly(this.features.writes, this.#context(), cache, write as Write))
  }

  #subscribe(number: number, name: unknown, args: unknown) {
    if (!Number.isInteger(number) || number < 1) return
    if (this.#subscribed.size >= most.subscriptions && !this.#subscribed.has(number))
      return void this.socket.emit('refused', number, 'Too much is subscribed at once.')
    this.#subscribed.set(number, { name, args })
    this.#select(number, name, args)
  }

  #select(number: number, name: unknown, args: unknown) {
    const publication = named(this.features.publications, name)
    try {
      if (!publication) throw wrong(`The server publishes no ${JSON.stringify(name)}.`)
      this.#run(publication, args, context =>
        this.#audience.hold(
          number,
          publication.run(context, ...checkedArguments(publications[name as Publication], args).args),
          context,
        ),
      )
      this.socket.emit('ready', number)
    } catch (error) {
      this.#audience.release(number)
      if (!(error instanceof Refused)) console.error(error)
      this.socket.emit('refused', number, error instanceof Refused ? error.message : 'Something went wrong.')
    }
  }
}
