import { EmployeeLeaves, Entitlements, LeaveTypes } from '../../../contract/attendance/kinds.ts'
import { type EntitlementLine, otherLeave, type SchlLeaveType } from '../../../contract/attendance/staffLeave.ts'
import type { Doc } from '../../../contract/collections.ts'
import type { Meant } from '../../../contract/meant.ts'
import { rounded, sum } from '../../../contract/sums.ts'
import type { Records } from '../../core/records/records.ts'
import { type Context, wrong } from '../../core/rights/access.ts'

/** Whose leave, and of which year. */
interface LeaveAccount {
  schoolId: string
  teacherId: string
  leaveYear: string
}

const idOf = ({ teacherId, leaveYear }: LeaveAccount) => `${teacherId}-leave-${leaveYear}`
const linesOf = (store: Records, account: LeaveAccount) => store.get(Entitlements, idOf(account))?.leaveDetails ?? []

/** Days taken are always counted from the approved requests, so none can count twice or stay behind. */
function keep(store: Records, account: LeaveAccount, lines: EntitlementLine[]) {
  const { schoolId, teacherId, leaveYear } = account
  const approved = store.find(EmployeeLeaves, { teacherId, leaveYear, status: 'approved' })
  const takenOf = (code: string) =>
    rounded(sum(approved, ({ leaveType = otherLeave, effDays }) => (leaveType === code ? effDays : 0)))
  const leaveDetails = lines.map(line => ({ ...line, taken: takenOf(line.code) }))
  store.put(Entitlements, { _id: idOf(account), schoolId, teacherId, year: leaveYear, leaveDetails })
}

/** A new line for a type of leave. It begins without days if the type is another year's. */
const newLine = (code: string, year: string, type: SchlLeaveType | undefined): EntitlementLine => ({
  code,
  desc: type?.desc ?? code,
  numberOfLeave: (type?.leaveYear === year && type.numberOfLeave) || 0,
  adj: 0,
  taken: 0,
})

/** Brings one type of leave up to date, and adds or removes so many days of it. */
export function book(store: Records, account: LeaveAccount & { leaveType?: string }, days = 0) {
  const { schoolId, leaveYear, leaveType: code = otherLeave } = account
  const before = linesOf(store, account)
  const type = store.first(LeaveTypes, { schoolID: schoolId, code })
  // What not everybody gets, such as leave for a birth, is granted by these days alone.
  const first = { ...newLine(code, leaveYear, type), ...(!type?.autoInclude && { numberOfLeave: 0 }) }
  const lines = before.some(line => line.code === code) ? before : [...before, first]
  keep(
    store,
    account,
    lines.map(line => (line.code === code ? { ...line, adj: rounded(line.adj + days) } : line)),
  )
}

/**
 * What employees have of a type that was entered wrongly is put right; of one that is deleted, or never was for that year, it goes
 * where it wasn't used.
 */
export function followType({ store }: Context, after?: SchlLeaveType, before?: SchlLeaveType, meant?: Meant) {
  if (!before || (after && meant !== 'slip')) return
  const { schoolID: schoolId, leaveYear: year, code } = before
  const corrected = (line: EntitlementLine) => {
    if (after?.leaveYear !== year) return line.adj || line.taken ? line : []
    const isAsGiven = line.numberOfLeave === before.numberOfLeave
    return { ...line, desc: after.desc, ...(isAsGiven && { numberOfLeave: after.numberOfLeave ?? 0 }) }
  }
  for (const { _id, leaveDetails } of store.find(Entitlements, { schoolId, year, 'leaveDetails.code': code }))
    store.update(Entitlements, _id, {
      set: { leaveDetails: leaveDetails.flatMap(line => (line.code === code ? corrected(line) : line)) },
    })
}

/**
 * Gives these employees the types of that year. A line that they had stays: a school renews a type under the same code, which is
 * then another year's. Only what is no longer for everybody goes, where it wasn't used.
 */
export function loadYear(store: Records, schoolId: string, leaveYear: string, employees: readonly Doc[]) {
  const types = store.find(LeaveTypes, { schoolID: schoolId, leaveYear })
  const given = types.filter(type => type.autoInclude)
  if (!given.length) throw wrong(`No type of leave for ${leaveYear} has Auto Include.`)
  for (const { _id: teacherId } of employees) {
    const account = { schoolId, teacherId, leaveYear }
    const known = linesOf(store, account)
    const others = known.filter(line => line.adj || line.taken || !types.some(type => type.code === line.code))
    keep(store, account, [
      ...given.map(type => ({
        ...newLine(type.code, leaveYear, type),
        adj: known.find(line => line.code === type.code)?.adj ?? 0,
      })),
      ...others.filter(line => !given.some(type => type.code === line.code)),
    ])
  }
}
