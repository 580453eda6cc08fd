import { isDeepStrictEqual } from 'node:util'
import { LastTold } from '../../../contract/messages/kinds.ts'
import type { Told } from '../../../contract/messages/told.ts'
import type { Records } from '../records/records.ts'
import { type Notice, takeBackNews } from './notify.ts'

/**
 * What a family relies on from day to day hangs on several records: where its child is on leave, roll calls and whoever saw it
 * come. So no change of one of them says what the family has to hear. A function of all of them says what holds now, in a few
 * words for the same thing; this compares it with what the family was told last. Call it after any change, and as often as you like: at
 * the end of it (`store.atEnd`), or a family hears what held for a moment in the middle of a move.
 */

type Matter = Pick<Told, 'schoolId' | 'whose' | 'matter'>

const idOf = ({ whose, matter }: Matter) => `told-${whose}-${matter}`

/** Nothing where it was never told anything. */
export const lastTold = <Holds>(store: Records, of: Matter) => store.get(LastTold, idOf(of))?.holds as Holds | undefined

/** For what somebody knows without having been told. */
export function noteAsTold<Holds>(store: Records, of: Matter, holds: Holds) {
  store.put(LastTold, { ...of, _id: idOf(of), holds })
  return holds
}

/**
 * Where something else holds than what the family knows, the former notice goes and `tell` sends the new one, which has to bear the
 * `about` that it is given.
 */
export function tellWhatHolds<Holds>(
  store: Records,
  of: Matter,
  { holds, told }: { holds: Holds; told: Holds },
  tell: (about: Required<Notice>['about']) => void,
) {
  if (isDeepStrictEqual(holds, told)) return
  noteAsTold(store, of, holds)
  takeBackNews(store, idOf(of))
  tell({ cache: LastTold.cache, id: idOf(of) })
}

/** Of these numbers and addresses, those that haven't had it: a wrong one may have been put right since. They count as told now. */
export function stillUntold(store: Records, of: Matter, ways: string[]) {
  const { _id, to = [] } = store.need(LastTold, idOf(of))
  const untold = ways.filter(way => !to.includes(way))
  if (untold.length) store.update(LastTold, _id, { set: { to: [...to, ...untold] } })
  return untold
}
