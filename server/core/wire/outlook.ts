import { createHmac, randomBytes } from 'node:crypto'
import { setImmediate } from 'node:timers/promises'
import type { Who } from '../../../contract/access.ts'
import { countingBefore, type Outlook, type Owing } from '../../../contract/outlook.ts'
import type { Changed, Store } from '../records/store.ts'
import type { Context } from '../rights/access.ts'
import { Refused } from '../rights/refusals.ts'
import { hashToken } from '../signIn/passwords.ts'

/**
 * Whose accounts a change charges more or less, as far as the asker may know: the fees' to say. There may be thousands, so
 * they come one by one; the first step sees the change, and the later ones may come when it has been taken back.
 */
export type Owes = (context: Context, changed: readonly Changed[]) => Iterator<readonly Owing[], void>

/** In the change itself. */
const mostAtOnce = 200
/** In milliseconds: then others have their turn. */
const turn = 50

/** Whoever sees how many are told need not learn their addresses, nor try out whose they could be. */
const secret = randomBytes(32)
const signOf = (told: string) =>
  `${told.split(' ')[0]} ${createHmac('sha256', secret).update(told).digest('base64url').slice(0, 8)}`

/**
 * What the present change of the store does, by all that it has done until now. Who is told would give away whom a method has
 * found that answers everybody alike, such as one for a forgotten password.
 */
export function outlookOf(store: Store, context: Context, owes: Owes, result: unknown, who: Who): Unseen {
  store.conclude()
  const { changed, told } = store.soFar()
  const isToKnowTold = typeof who === 'object' && context.is(who)
  const rest = owes(context, changed)
  const owing: Owing[] = []
  for (let count = 0; count < mostAtOnce; count++) owing.push(...(rest.next().value ?? []))
  const seen = {
    result,
    told: [...new Set(isToKnowTold ? told : [])].sort().map(signOf),
    owes: owing,
  }
  const decided = context.connection.countsBefore ? countingBefore : ''
  return new Unseen({ ...seen, mark: decided + hashToken(JSON.stringify(seen)) }, rest)
}

/** Nothing was done: its sender sees first what it would do. */
export class Unseen extends Refused {
  constructor(
    readonly outlook: Outlook & { owes: Owing[] },
    readonly rest: ReturnType<Owes>,
  ) {
    super('Something has changed since this was shown, and nothing was stored. Please look at it again.', false)
  }

  async complete() {
    let until = 0
    for (let step = this.rest.next(); !step.done; step = this.rest.next()) {
      this.outlook.owes.push(...step.value)
      if (performance.now() < until) continue
      await setImmediate()
      until = performance.now() + turn
    }
  }
}
