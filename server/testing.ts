import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import type { Socket } from 'socket.io'
import { afterAll, beforeAll } from 'vitest'
import { Accounts, RoleRecords } from '../contract/accounts/kinds.ts'
import type { Change } from '../contract/change.ts'
import { Classes } from '../contract/classes/kinds.ts'
import { collections, type Doc } from '../contract/collections.ts'
import { today } from '../contract/days.ts'
import type { Answer, Method, Methods, Publication, Publications, Refusal, Repeated } from '../contract/index.ts'
import type { Meant } from '../contract/meant.ts'
import { cacheIn, impliedBy, isFrom, type RecordFrom, type Source } from '../contract/sources.ts'
import { lettersIn } from '../test/letters.ts'
import { newId } from './core/records/records.ts'
import { Store } from './core/records/store.ts'
import { itself } from './core/rights/access.ts'
import { Connection } from './core/wire/connection.ts'
import { Hub } from './core/wire/hub.ts'
import type { Delivery } from './core/wire/live.ts'
import { serviceOf } from './core/wire/service.ts'
import { features } from './features.ts'
import { buildSample, peopleIn } from './sample/sample.ts'
import { samples } from './samples.ts'
import { settings } from './settings.ts'

/** The whole server with its sample school for the tests of one file: in their process, without network or browser. */
export function sampleSchool() {
  const data = mkdtempSync(join(tmpdir(), 'orbilane-'))
  settings.data = data
  const service = serviceOf(features)
  const store = new Store(data, itself(service.rules))
  const hub = new Hub(store, Infinity)
  beforeAll(async () => {
    await store.change(() => buildSample(store, samples, { today: today(), size: 300 }))
    for (const { daily } of features) await store.change(() => daily?.(store))
  })
  afterAll(async () => {
    await store.close()
    rmSync(data, { recursive: true })
  })

  /**
   * Somebody at work, by the name of the sign-in; a visitor without one. What is refused rejects with its text. Whoever
   * comes with a press repeats that one, whatever he asks. `visited` is the other school whose pages he has open. With a `token`
   * an earlier sign-in goes on.
   */
  async function as(
    username?: string,
    { press, ...client }: { press?: string | Repeated; cookie?: string; visited?: string; token?: string } = {},
  ) {
    const line = new Line(press, client)
    const connection = new Connection(line as unknown as Socket, store, service, hub)
    if (username) await store.change(() => connection.signIn(store.first(Accounts, { username })!._id))
    const write = (source: Source, write: object) => line.ask('write', collections[cacheIn(source)], write)
    return {
      call: <M extends Method>(method: M, ...args: Parameters<Methods[M]>) =>
        line.ask('call', method, args) as Promise<Answer<M>>,
      insert: <S extends Source>(source: S, record: Partial<RecordFrom<S>>) =>
        write(source, { insert: { ...record, ...impliedBy(source) } }),
      update: <S extends Source>(
        source: S,
        id: string,
        change: Change<RecordFrom<S>>,
        was?: Partial<RecordFrom<S>>,
        meant?: Meant,
      ) => write(source, { update: id, change, was, meant }),
      remove: (source: Source, id: string, meant?: Meant) => write(source, { remove: id, meant }),
      /** Whether it is granted. */
      subscribe: <P extends Publication>(name: P, ...args: Parameters<Publications[P]>) => line.subscribe(name, args),
      /** What the subscriptions have brought until now. */
      holds<S extends Source>(source: S) {
        connection.catchUp()
        const all = [...(line.documents.get(collections[cacheIn(source)])?.values() ?? [])]
        return all.filter(record => isFrom(source, record)) as RecordFrom<S>[]
      },
      /** With which the next connection may carry on. */
      token: () => line.token,
      /** Every delivery, in order. */
      deliveries: line.deliveries,
    }
  }
  /** What has gone to a mail address, a phone number, a user id or a channel; the newest first. */
  const sentTo = (recipient: string) => lettersIn(data, recipient)
  /** A running class of the sample school. */
  const classNamed = (class1: string, section = 'A') =>
    store.first(Classes, { schoolID: 'GRN', class1, section, status: true })!
  /** The children, classes and employment of a sign-in. */
  const listsOf = (username: string) => store.first(RoleRecords, { userId: `user-${username}` })!.alist!.addInfo!
  return { store, hub, data, as, sentTo, ...peopleIn(store), classNamed, listsOf }
}

/** As much of a socket as a connection uses, with the client's end. */
class Line {
  readonly handshake
  readonly request: { headers: { cookie: string | undefined } }
  readonly documents = new Map<string, Map<string, Doc>>()
  readonly deliveries: Delivery[] = []
  readonly #listeners = new Map<string, (...content: unknown[]) => void>()
  readonly #granted = new Map<unknown, boolean>()

  on = (event: string, listen: (...content: unknown[]) => void) => this.#listeners.set(event, listen)
  use() {}

  token: string | undefined

  emit(event: string, content: unknown, token?: string) {
    if (event === 'user') this.token = token
    if (event === 'ready' || event === 'refused') this.#granted.set(content, event === 'ready')
    if (event === 'docs') for (const delivery of content as Delivery[]) this.#take(delivery)
  }

  #take(delivery: Delivery) {
    const [collection, put, drop] = delivery
    const held = this.documents.get(collection) ?? new Map<string, Doc>()
    for (const record of put) held.set(record._id, record)
    for (const id of drop) held.delete(id)
    this.documents.set(collection, held)
    this.deliveries.push(delivery)
  }

  constructor(
    readonly press: string | Repeated | undefined,
    readonly client: { cookie?: string; visited?: string; token?: string },
  ) {
    this.request = { headers: { cookie: client.cookie } }
    this.handshake = { auth: { token: client.token }, address: 'test' }
  }

  ask = (event: string, ...content: unknown[]) =>
    new Promise((resolve, reject) =>
      this.#listeners.get(event)!(
        ...content,
        this.press ?? newId(),
        this.client.visited,
        (error: Refusal | null, result: unknown) =>
          error ? reject(Object.assign(new Error(error.text), error)) : resolve(result),
      ),
    )

  subscribe(name: string, args: unknown[]) {
    const number = this.#granted.size
    this.#listeners.get('subscribe')!(number, name, args, this.client.visited)
    return this.#granted.get(number)!
  }
}
