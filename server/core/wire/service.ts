import type { IncomingMessage, ServerResponse } from 'node:http'
import type { Declared } from '../../../contract/args.ts'
import * as contract from '../../../contract/index.ts'
import type { Records } from '../records/records.ts'
import type { Store } from '../records/store.ts'
import type { Handler, Handlers } from '../rights/access.ts'
import { type Rule, Rulebook } from '../rights/rules.ts'
import type { Publishers, Query } from './live.ts'
import type { Owes } from './outlook.ts'

/** What a file of a feature adds to the service, by exporting it under these names. */
export interface Offer {
  methods?: Handlers
  publications?: Publishers
  rules?: readonly Rule[]
  /** The kinds of sheet that it loads and returns: `Sheets` of `server/sheets/`, whose loader hands them out. */
  sheets?: object
  /** What a change charges families more or less. */
  owes?: Owes
  /** What the passing of days does to the records. Runs when the server starts and after every midnight. */
  daily?: (store: Records) => void
  /** Plain web addresses, by how they begin: for those who can't speak the wire. */
  pages?: Record<string, (request: IncomingMessage, response: ServerResponse, store: Store) => Promise<void>>
  /** Starts what goes on by itself. */
  start?: (store: Store) => void
}

interface Served<R> {
  declared: Declared
  handler: Handler<unknown[], R>
}

export type Service = ReturnType<typeof serviceOf>

/** Throws when a name is claimed twice, or the contract declares one that nobody answers. */
export const serviceOf = (offers: readonly Offer[]) => ({
  methods: served<unknown>(contract.methods, byName(offers.map(offer => offer.methods))),
  publications: served<readonly Query[]>(contract.publications, byName(offers.map(offer => offer.publications))),
  rules: new Rulebook(offers.flatMap(offer => offer.rules ?? [])),
  owes: offers.find(offer => offer.owes)?.owes ?? (() => [].values()),
})

/** Several tables as one. */
export function byName<T>(tables: (Partial<Record<string, T>> | undefined)[]): Map<string, T> {
  const all = new Map<string, T>()
  for (const [name, entry] of tables.flatMap(table => Object.entries(table ?? {}))) {
    if (all.has(name)) throw new Error(`${name} is claimed twice.`)
    all.set(name, entry as T)
  }
  return all
}

function served<R>(declarations: Record<string, Declared>, handlers: Map<string, unknown>) {
  const unanswered = Object.keys(declarations).filter(name => !handlers.has(name))
  if (unanswered.length) throw new Error(`Nobody answers ${unanswered.join(', ')}.`)
  return new Map<unknown, Served<R>>(
    Object.entries(declarations).map(([name, declared]) => [
      name,
      { declared, handler: handlers.get(name) as Served<R>['handler'] },
    ]),
  )
}
