/*
 * Keeps the records of a school's employees: how they are added, put into classes, posted to
 * departments and locations, and forgotten, and who may read or change which of their fields.
 * Postings are the source for where somebody works, and the employee's record carries a copy of
 * what holds today. That copy is renewed whenever a posting is noted and again by the daily run,
 * when one noted in advance begins. Changes to class lists go through changeMembership, so that
 * the employee and the classes are handled in one step.
 */
import { management, schoolside, staff as staffRoles } from '../../contract/access.ts'
import { RoleRecords } from '../../contract/accounts/kinds.ts'
import { Classes } from '../../contract/classes/kinds.ts'
import { className } from '../../contract/classes/names.ts'
import { servingIn } from '../../contract/classes/stays.ts'
import { addDays, type Day, dayOf, formatDay, today } from '../../contract/days.ts'
import { EmployeeAwards } from '../../contract/diary/kinds.ts'
import type { Kind } from '../../contract/kind.ts'
import { officeEdited, pursuits, selfEdited, type Teacher } from '../../contract/people/employee.ts'
import { Employees, Postings } from '../../contract/people/kinds.ts'
import { type NewEmployee, objectionToEmployee, type Posting } from '../../contract/people/office.ts'
import { Departments, Locations, Schools } from '../../contract/setup/kinds.ts'
import { assertMayLeave, endEmployment } from '../accounts/employment.ts'
import { rebuildRoleList } from '../accounts/roleLists.ts'
import { idsOn, shutOut } from '../accounts/userIds.ts'
import { changeMembership, eachForItself } from '../classes/members/membership.ts'
import type { Records } from '../core/records/records.ts'
import {
  type Context,
  type Handlers,
  managers,
  once,
  only,
  Refused,
  signedIn,
  staff,
  wrong,
} from '../core/rights/access.ts'
import { rule } from '../core/rights/rules.ts'
import { assertStill } from '../core/rights/writes.ts'
import { type Publishers, records } from '../core/wire/live.ts'
import { newRecordId } from './numbers.ts'

/** Postings that were noted in advance come by themselves. */
export function daily(store: Records) {
  // An employee with several postings is settled once, as one pass goes through all of them.
  const posted = new Set(store.find(Postings).map(each => each.id))
  eachForItself(store, [...posted], id => settlePostings(store, id))
}

/**
 * Either may be missing, but post refuses a posting with neither.
 */
interface Post {
  department?: string
  location?: string
}

/**
 * One posting for each employee and first day: noting another for the same day replaces the first.
 * addStaffDeptLoc builds the same id to find what would be replaced.
 */
const postingId = (employeeId: string, from: Day) => `${employeeId}-${from}`

/** Notes where an employee works from a day on, in place of what was noted for that day. */
export function post(store: Records, employee: Teacher, { department, location }: Post, sDt: Day, upDt = new Date()) {
  if (!department && !location) throw wrong('Choose a department or a location.')
  const schoolID = employee.schoolID!
  // Looks a code up within the employee's own school and gives its description. A code that is not
  // found there throws before anything is stored, and no code gives no description.
  const described = (kind: Kind<{ _id: string; schoolID?: string; code?: string; desc?: string }>, code?: string) => {
    const found = code ? store.first(kind, { schoolID, code }) : undefined
    if (code && !found) throw wrong(`The school has no department or location ${code}.`)
    return found?.desc
  }
  // It goes in as not active and without an end, even if it begins today. settlePostings sets
  // both, and takes the N as the sign that the employee's record doesn't say this yet.
  store.put(Postings, {
    _id: postingId(employee._id, sDt),
    schoolID,
    id: employee._id,
    idName: employee.teacherName,
    deptId: department,
    deptDesc: described(Departments, department),
    locId: location,
    locDesc: described(Locations, location),
    sDt,
    active: 'N' as const,
    upDt,
  })
  settlePostings(store, employee._id)
}

/** A posting that names only one of the two leaves the other as it was. */
const postedTo = ({ deptId, deptDesc, locId, locDesc }: Partial<Posting>) => ({
  ...(deptId && { deptId, deptDesc }),
  ...(locId && { locId, locDesc }),
})

/** Each posting ends when the next begins, and the employee's record says what holds today. */
function settlePostings(store: Records, id: string) {
  // The order by first day matters: both the search for the present posting and the look at the
  // next one rely on it.
  const all = store.find(Postings, { id }, { sort: { sDt: 1 } })
  // The last one that has begun by today. If all of them lie ahead there is none, and the
  // employee's record stays as it is.
  const present = all.findLast(each => each.sDt <= today())
  for (const [at, posting] of all.entries()) {
    const next = all[at + 1]
    // If the next begins on the 10th, this one ends on the 9th. The last posting has no end.
    const eDt = next && addDays(next.sDt, -1)
    const active = posting === present ? 'Y' : 'N'
    if (posting.eDt !== eDt || posting.active !== active) store.put(Postings, { ...posting, eDt, active })
  }
  // The loop writes copies, so present still has the mark it was read with. Y means that its
  // details reached the employee's record before. N means it is new, replaced or has just begun.
  if (present?.active !== 'N') return
  // All postings up to the present one are laid over each other, the earliest first, so a later
  // one wins only where it names something. ACA with STAFF, then LIB alone, gives LIB with STAFF.
  const until = all.slice(0, all.indexOf(present) + 1)
  store.put(Employees, Object.assign({}, store.need(Employees, id), ...until.map(postedTo)))
}

/**
 * An objection to the data goes into newRecordId, which gives the id to store under. The empty
 * clsList comes after the given fields, so nobody starts with classes that were merely sent along:
 * these come through empAddGroup.
 */
export function addEmployee(store: Records, employee: NewEmployee) {
  const { schoolID, teacherID } = employee
  const objection = objectionToEmployee(employee, who => store.first(Employees, who))
  const _id = newRecordId(store, 'Teacher', schoolID, teacherID, objection)
  return store.put(Employees, { ...employee, _id, clsList: [] })
}

export const methods: Handlers = {
  insTeacher: only(['admin'])(({ store }, employee) => void addEmployee(store, employee)),

  empAddGroup: managers(({ store, classOf }, { idSelected, groupsName = [], joinDate, classTeacher = 'Teacher' }) => {
    const employee = store.need(Employees, idSelected)
    if (!groupsName.length) throw wrong('Select a group or class.')
    if (!employee.status) throw wrong(`${employee.teacherName} has left the school.`)
    // All classes are looked up before the change of membership begins.
    const classes = groupsName.map(id => classOf(id))
    changeMembership(store, rolls => {
      for (const aClass of classes) {
        rolls.employ(aClass._id, employee, { doj: joinDate, headTeacher: classTeacher })
        rolls.keep(aClass._id, employee)
      }
    })
    const from = joinDate ? ` from ${formatDay(joinDate)}` : ''
    return `${employee.teacherName} has been added to ${classes.map(className).join(', ')}${from}.`
  }),

  addStaffDeptLoc: managers((context, { id, dt, ...posted }, was) => {
    const employee = context.store.need(Employees, id)
    // Compares the posting that stands for this day with what the asker last saw of it. This has
    // to come before post, which overwrites it.
    assertStill(context, context.store.get(Postings, postingId(id, dayOf(dt))), was)
    post(context.store, employee, posted, dayOf(dt))
  }),

  getTeachClassList: staff(({ store }, id) => {
    const employee = store.get(Employees, id)
    if (!employee) throw wrong('This employee is not in the records.')
    changeMembership(store, rolls => rolls.personChanged(employee))
  }),
}

/** The employee's id, if the asker may know all about the employee. */
function about({ is, isEmployee }: Context, employee: string) {
  // Gives the id back, so that a publication can check and filter in one expression. Staff outside
  // the management get past it with their own id only.
  if (!is(management) && !isEmployee(employee)) throw new Refused()
  return employee
}

/**
 * These choose which records are sent. Few of them name fields: what a family or a colleague sees
 * of a record is narrowed by the read rules below.
 */
export const publications: Publishers = {
  teachers: staff(() => [records(Employees)]),
  teachersCls: signedIn(({ classOf }, classId) => [
    records(Employees, { _id: { $in: classOf(classId).classTeacher?.flatMap(each => each._id ?? []) ?? [] } }),
  ]),
  teachershortlist: staff(() => [
    records(Employees, {}, { fields: ['schoolID', 'teacherID', 'empID', 'teacherName', 'status'] }),
  ]),
  teachershortlistone: only(schoolside)((_, _id) => [records(Employees, { _id })]),
  teacherSingle: staff((context, id) => [records(Employees, { _id: about(context, id) })]),
  awardsTeach: staff((context, id) => [records(EmployeeAwards, { teacherId: about(context, id) })]),
  getDeptLoc: managers((_, id) => [records(Postings, { id })]),
}

/** The number of a deleted record may be given again: nothing of this one passes to the next employee. */
export function forgetEmployee(store: Records, employee: Teacher) {
  const { _id, schoolID, teacherID } = employee
  // A new employee with the same number would get the same record id, and with it any posting left
  // here.
  for (const posting of store.find(Postings, { id: _id })) store.remove(Postings, posting._id)
  changeMembership(store, rolls => {
    rolls.strike(employee)
    for (const aClass of store.find(Classes, { schoolID })) {
      const subList = aClass.subList?.map(each => (each.teacherId === teacherID ? { ...each, teacherId: '' } : each))
      rolls.change(aClass._id, { subList })
    }
  })
  // The employment is ended while the roles still carry the number. Only then is the number taken
  // off them, and each role list is rebuilt from the role as updated.
  endEmployment(store, schoolID!, teacherID)
  for (const role of store.find(RoleRecords, { schoolId: schoolID, employeeId: teacherID }))
    rebuildRoleList(store, store.update(RoleRecords, role._id, { unset: ['employeeId'] }))
}

/** What the families of a class know of those who work with it. */
const inClass = [
  'teacherID',
  'status',
  'teacherName',
  'gender',
  'designation',
  'otherRole',
  'phoneNo',
  'picture_url',
  'clsList',
  'aboutYou',
  'yourInterests',
  'yourClass',
  'tbadge',
] as const

/** What colleagues know of each other. */
const atWork = [
  ...inClass,
  'empID',
  'doj',
  'dol',
  'mobileNo',
  'mailID',
  'grad',
  'hgrad',
  'points',
  'locDesc',
  'deptDesc',
  ...pursuits,
] as const

/**
 * Collects the ids of those who serve in the classes on the asker's role. Classes that no longer
 * exist are skipped, and an asker without a role or classes gets an empty set, so the rule below
 * shows no teacher.
 */
const familysTeachers = once(({ store, asker }) => {
  const classes = asker.role?.alist?.addInfo?.classlistKey?.flatMap(id => store.get(Classes, id) ?? []) ?? []
  return new Set(classes.flatMap(servingIn).map(each => each._id))
})

export const rules = [
  rule(Postings, { read: management }),

  rule(Employees, {
    read: [
      { who: management },
      { who: staffRoles, if: ({ isEmployee }, { _id }) => isEmployee(_id) },
      { who: schoolside, fields: atWork },
      { who: ['parent', 'student'], if: (context, { _id }) => familysTeachers(context).has(_id), fields: inClass },
    ],
    derived: { idWithAccess: idsOn },
    update: [
      {
        who: staffRoles,
        // The management may change these fields for everybody, other staff on their own record
        // only.
        if: ({ is, isEmployee }, { _id }) => is(management) || isEmployee(_id),
        fields: [...selfEdited, 'picture_url'],
      },
      { who: ['admin'], fields: [...officeEdited, 'idWithAccess'] },
    ],
    remove: ['admin'],
    fixed: ['teacherID'],
    stamp: shutOut,
    // For a new employee there is no before, so a given second number counts as changed and is
    // checked, while the check on leaving applies only when the status goes from true to false.
    check(context, { _id, schoolID, empID, phoneNo, status }, before) {
      const { is, everything } = context
      if (before?.status && !status) assertMayLeave(context, before)
      if (
        empID !== before?.empID &&
        everything.first(Employees, { schoolID, empID: { $alike: empID }, _id: { $ne: _id } })
      )
        throw wrong('Alternate ID already exists!')
      // Only a new, non-empty number counts here: taking the number off, or saving the record with
      // the same one, passes even where the school has the option set.
      const isKept = phoneNo && phoneNo !== before?.phoneNo && everything.get(Schools, schoolID)?.optSklTeacherShrNo
      if (isKept && !is(['admin'])) throw new Refused()
    },
  }),
]
