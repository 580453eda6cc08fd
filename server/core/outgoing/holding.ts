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

type Matter = Pick<Told, 'schoolId' | 'studentId' | 'matter'>

const idOf = ({ studentId, matter }: Matter) => ['told', studentId, matter].filter(Boolean).join('-')

/** Nothing where it was never told anything. */
export const lastTold = (store: Records, of: Matter) => store.get(LastTold, idOf(of))?.holds

/** For what somebody knows without having been told. */
export const noteAsTold = (store: Records, of: Matter, holds: string) =>
  store.put(LastTold, { ...of, _id: idOf(of), holds })

/**
 * Where something else holds than what the family knows, the former notice goes and `tell` sends the new one, which has to bear the
 * `about` that it is given. `assumed` is what a family takes for granted that was told nothing.
 */
export function tellWhatHolds(
  store: Records,
  of: Matter,
  { holds, assumed = '' }: { holds: string; assumed?: string },
  tell: (about: Required<Notice>['about'], before: string) => void,
) {
  const before = lastTold(store, of) ?? assumed
  if (holds === before) return
  const { _id: id } = noteAsTold(store, of, holds)
  takeBackNews(store, id)
  tell({ cache: LastTold.cache, id }, before)
}
