import type { Change } from '../../../contract/change.ts'
import type { Remark, SchoolPtmAttendance } from '../../../contract/meetings/ptm.ts'

const among = (list: Remark[]) => (one: Remark) =>
  list.some(other => other.teacherID === one.teacherID && other.remark === one.remark)

/**
 * A form sends the remarks as a whole, but colleagues write at the same time. This is the form's change with only what
 * the person did to the list that was `seen`, done to the `latest`.
 */
export function withOwnRemarks(
  change: Change<SchoolPtmAttendance>,
  seen: Remark[],
  latest: Remark[],
): Change<SchoolPtmAttendance> {
  const { teach: entered, ...set } = change.set ?? {}
  if (!entered && !change.unset?.includes('teach')) return change
  const own = entered ?? []
  const others = { set, unset: change.unset?.filter(field => field !== 'teach') ?? [] }
  const added = own.filter(each => !among(seen)(each))
  // The usual case is left to the service, which knows even the remark that is still on its way here.
  if (added.length === 1 && seen.every(among(own))) return { ...others, addToSet: { teach: added[0] } }
  const kept = own.filter(among([...added, ...latest]))
  const theirs = latest.filter(each => !among([...seen, ...own])(each))
  return { ...others, set: { ...set, teach: [...kept, ...theirs] } }
}
