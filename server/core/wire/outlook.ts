import { createHash } from 'node:crypto'
import { serialize } from 'node:v8'
import type { Outlook } from '../../../contract/outlook.ts'
import type { Changed, Store } from '../records/store.ts'
import type { Context } from '../rights/access.ts'
import { Refused } from '../rights/refusals.ts'

/** Whose accounts a change charges more or less, as far as the asker may know: the fees' to say. */
export type Owes = (context: Context, changed: readonly Changed[]) => Outlook['owes']

const signOf = (content: string | Buffer) => createHash('sha256').update(content).digest('base64url')

/** What the present change of the store does, by all that it has done until now. */
export function outlookOf(store: Store, context: Context, owes: Owes, result: unknown): Outlook {
  const { changed, told } = store.soFar()
  const seen = {
    result,
    // Whoever sees how many are told need not learn their addresses.
    told: [...new Set(told)].sort().map(each => `${each.split(' ')[0]} ${signOf(each).slice(0, 8)}`),
    owes: owes(context, changed),
  }
  return { ...seen, mark: signOf(serialize(seen)) }
}

/** Nothing was done: its sender sees first what it would do. */
export class Unseen extends Refused {
  constructor(readonly outlook: Outlook) {
    super('Something has changed since this was shown, and nothing was stored. Please look at it again.', false)
  }
}
