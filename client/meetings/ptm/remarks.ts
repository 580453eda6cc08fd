import type { Change } from '../../../contract/change.ts'
import type { Remark, SchoolPtmAttendance } from '../../../contract/meetings/ptm.ts'

const among = (list: Remark[]) => (one: Remark) =>
  list.some(other => other.teacherID === one.teacherID && other.remark === one.remark)

/** Colleagues write in the same moment. One more remark is left to the service, which knows even those still on their way here. */
export function withOwnRemarks(change: Change<SchoolPtmAttendance>, latest: Remark[]): Change<SchoolPtmAttendance> {
  const { teach = [], ...set } = change.set ?? {}
  const added = teach.filter(each => !among(latest)(each))
  return added.length === 1 && latest.every(among(teach)) ? { ...change, set, addToSet: { teach: added[0] } } : change
}
