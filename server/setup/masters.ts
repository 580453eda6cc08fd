/*
 * Says who may read and write subjects, departments and locations, and what a location has to
 * fulfil. A location is checked against the others of its school, and its `deptDesc` comes from
 * `departmentOf`, not from what was sent.
 */
import { staff } from '../../contract/access.ts'
import { Departments, Locations, Subjects } from '../../contract/setup/kinds.ts'
import { noDepartment, receiverProblem, type SchlLocation } from '../../contract/setup/masters.ts'
import { type Context, wrong } from '../core/rights/access.ts'
import { rule } from '../core/rights/rules.ts'
import { correctSubject } from './misspelt.ts'

/** The department's name is the server's to say. One that was deleted since stays with its locations. */
function departmentOf({ store }: Context, { schoolID, deptId }: SchlLocation, before?: SchlLocation) {
  if (!deptId) return undefined
  const department = store.first(Departments, { schoolID, code: deptId })
  if (department) return department.desc ?? deptId
  // A code without a department passes only if the location had it before, so a new or changed one
  // is refused. Past this line `before` is there.
  if (deptId !== before?.deptId) throw wrong(noDepartment)
  return before.deptDesc
}

export const rules = [
  rule(Subjects, { read: staff, write: ['admin'], unique: 'code', fixed: ['code'], follow: correctSubject }),

  rule(Departments, { read: staff, insert: ['admin'], remove: ['admin'], unique: 'code' }),

  rule(Locations, {
    read: staff,
    write: ['admin'],
    unique: 'code',
    fixed: ['code', 'desc'],
    check({ store }, location) {
      // Without `$ne` a location that is being changed would be compared with itself.
      const others = store.find(Locations, { schoolID: location.schoolID, _id: { $ne: location._id } })
      const problem = receiverProblem(location, others)
      if (problem) throw wrong(problem)
    },
    stamp: (context, location, before) => ({ deptDesc: departmentOf(context, location, before) }),
  }),
]
