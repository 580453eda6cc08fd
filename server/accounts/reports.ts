/*
 * Builds the office's reports on user ids as markup: an overview in numbers, the staff, the
 * families, and the families class by class. Each handler reads the accounts of the school once
 * and derives its tables from them. For families, familiesOf turns the accounts into a lookup by
 * student, which the rows then ask. Some tables also carry buttons for deleting ids.
 */
import { isOperator, type Role, rolesOf } from '../../contract/access.ts'
import type { RollLine } from '../../contract/classes/classyear.ts'
import { className } from '../../contract/classes/names.ts'
import { presentIn } from '../../contract/classes/stays.ts'
import type { Teacher } from '../../contract/people/employee.ts'
import { Employees, Students } from '../../contract/people/kinds.ts'
import { studentCalled } from '../../contract/people/names.ts'
import { type Column, facts, heading, html, lines, markupOf, table, unbroken } from '../core/outgoing/markup.ts'
import { admin, type Context, type Handlers } from '../core/rights/access.ts'
import { historyOf } from '../core/signIn/signIns.ts'
import {
  classesOf,
  daysUsed,
  familiesOf,
  isParents,
  isStudents,
  lastSignIn,
  lately,
  type Member,
  membersOf,
  usageIn,
} from './members.ts'
import { isStaff } from './roleLists.ts'

/** Who has which user id, and who uses it. */

function deleteControl(members: Member[]) {
  // No members give an empty string, and so no button. Two members "a" and "b" share one button
  // that carries "a,b".
  const names = members.map(each => each.user.username).join(',')
  return names && html`<button class="btndel" data-a1="${names}" title="Delete ${names}">Delete</button>`
}

/**
 * The kinds overlap: a teacher who is a parent too counts under both, so the rows can add up to
 * more than the total. Operators are kept out of the last kind, since they need no role.
 */
const kindsOfId: Record<string, (member: Member) => boolean | undefined> = {
  Students: ({ role }) => role.student,
  Parents: ({ role }) => role.parent,
  Staff: ({ role }) => isStaff(role),
  'Without a role': ({ role, user }) => !rolesOf(role).length && !isOperator(user),
}

function overview({ store }: Context, school: string) {
  const { members, active, classes } = usageIn(store, school)
  // Makes a column that counts the students of a class whose family passes the test. It counts
  // students and not accounts: a mother with two children in a class adds two. A student without
  // accounts has an empty family, which "Without any" looks for.
  const families = (title: string, counts: (family: Member[]) => unknown): Column<(typeof classes)[number]> => [
    title,
    row => row.families.filter(counts).length,
  ]
  // Each kind keeps its members and not just their number, because the columns count again among
  // them, by use and by last sign-in.
  const kinds = Object.entries(kindsOfId).map(([name, is]) => ({ name, ids: members.filter(is) }))
  return [
    heading('User ids'),
    table(
      [...kinds, { name: 'All', ids: members }],
      [
        ['Ids of', row => row.name],
        ['Ids', row => row.ids.length],
        [`Used in ${lately} days`, row => row.ids.filter(each => active.has(each)).length],
        ['Never used', row => row.ids.filter(each => !historyOf(each.user).last).length],
      ],
    ),
    heading('By class and group'),
    table(classes, [
      ['Class/Group', row => `${className(row.aClass)} (${row.aClass.year})`],
      families('Students', () => true),
      families('With own id', family => family.some(isStudents)),
      families('With parent id', family => family.some(isParents)),
      families('Without any', family => !family.length),
      families(`Used in ${lately} days`, family => family.some(each => active.has(each))),
    ]),
  ]
}

/** The roles whose names are no words. */
const roleWords: Partial<Record<Role, string>> = {
  schoolmgmt: 'management',
  leaveappr: 'leave',
  gpsadmin: 'transport',
  attendanceemp: 'staff attendance',
  attendancestd: 'student attendance',
  superApprover: 'super approver',
  primaryApprover: 'approver',
  backupApprover: 'backup approver',
}

/**
 * Answers undefined where the account has no employee record. Somebody whose status is off reads
 * like "Asha (E1), has left".
 */
const employeeCalled = (employee: Teacher | undefined) =>
  employee && `${employee.teacherName} (${employee.teacherID})${employee.status ? '' : ', has left'}`

function staffReport({ store, asker }: Context, school: string) {
  const staff = membersOf(store, school).filter(each => isStaff(each.role))
  // Excludes the employees that the first table's roles name, so the second holds those still
  // employed whom no staff account belongs to.
  const teacherID = { $nin: staff.map(each => each.role.employeeId) }
  const without = store.find(Employees, { schoolID: school, status: true, teacherID }, { sort: { teacherName: 1 } })
  return [
    heading('Staff with a user id'),
    table(staff, [
      ['Username', each => each.user.username],
      ['Employee', each => employeeCalled(store.get(Employees, each.role.alist?.addInfo?.empIdf))],
      [
        'Roles',
        each =>
          rolesOf(each.role)
            .map(name => roleWords[name] ?? name)
            .join(', '),
      ],
      ['Last sign-in', each => unbroken(lastSignIn(each))],
      [`Days used in ${lately}`, each => daysUsed(each).length],
      ['Action', each => each.user._id !== asker.userId && !isOperator(each.user) && deleteControl([each])],
    ]),
    heading('Staff without a user id'),
    table(
      without,
      [
        ['Employee Id', each => each.teacherID],
        ['Name', each => each.teacherName],
        ['Designation', each => each.designation],
      ],
      'Everybody has one.',
    ),
  ]
}

/** The user names with their last sign-ins. Only families' ids can be deleted here, not those of staff who are parents too. */
const idsCell = (members: Member[]) =>
  lines([
    ...members.map(each => [unbroken(each.user.username), ' ', unbroken(`(${lastSignIn(each)})`)]),
    ...[deleteControl(members.filter(each => !isStaff(each.role)))].filter(Boolean),
  ])

/**
 * Just the fields that a row shows, so that both whole student records and the lines of a class
 * roll fit.
 */
type Pupil = Pick<RollLine, '_id' | 'studentID' | 'studentName'>

/**
 * The two columns divide the family by one test and its opposite, so each account stands in
 * exactly one of them.
 */
function familyTable(pupils: Pupil[], familyOf: ReturnType<typeof familiesOf>, empty: string) {
  return table(
    pupils,
    [
      ['Student', each => `${studentCalled(each)} (${each.studentID})`],
      ['Student ids (last sign-in)', each => idsCell(familyOf(each._id).filter(isStudents))],
      ['Parent ids (last sign-in)', each => idsCell(familyOf(each._id).filter(isParents))],
    ],
    empty,
  )
}

function familyReport({ store }: Context, school: string) {
  const members = membersOf(store, school)
  const students = store.find(Students, { schoolID: school }, { sort: { studentName: 1 } })
  // Only students still at the school go into the figures and the first table. With 10 present and
  // 7 of them with an id, "Without any" says 3.
  const present = students.filter(each => each.status)
  const familyOf = familiesOf(members)
  // The ids of former students are listed to be deleted. A parent with another child at the school still needs the id.
  const formerOf = familiesOf(members.filter(({ role }) => role.alist?.addInfo?.stdlist?.every(each => each.left)))
  const withId = present.filter(each => familyOf(each._id).length)
  // Drawn from all students without a look at their status, as formerOf holds only accounts whose
  // listed children have all left.
  const gone = students.filter(each => formerOf(each._id).length)
  return [
    facts([
      ['Students', present.length],
      ['With a student or parent id', withId.length],
      ['Without any', present.length - withId.length],
    ]),
    heading('Students and parents with a user id'),
    familyTable(withId, familyOf, 'No student or parent has an id yet.'),
    gone.length > 0 && [heading('Ids of students who have left'), familyTable(gone, formerOf, '')],
  ]
}

export const methods: Handlers = {
  usrrep: admin((context, { school }) => markupOf(overview(context, school))),
  usremprep: admin((context, { school }) => markupOf(staffReport(context, school))),
  usrstdrep: admin((context, { school }) => markupOf(familyReport(context, school))),

  usrclsrep: admin(({ store, classOf }, { school, cls = 'ALL' }) => {
    // Built once for the whole school and used for each class, so the accounts are read a single
    // time even for "ALL".
    const familyOf = familiesOf(membersOf(store, school))
    // "ALL", also the default, takes the classes that run. A single class is fetched by its id and
    // goes through the same steps as a list of one.
    const classes = cls === 'ALL' ? classesOf(store, school) : [classOf(cls)]
    return markupOf(
      classes.map(aClass => [
        heading(`${aClass.classDescription || className(aClass)} (${aClass.year})`),
        familyTable(presentIn(aClass), familyOf, 'No students'),
      ]),
    )
  }),
}
