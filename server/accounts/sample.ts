/*
 * Gives the sample schools their accounts, with a role for whoever belongs to a school. The inner
 * account function writes both records and derives their ids from the user name, and the calls
 * below it are the list of people. Employees and students are looked up by name or id, so they
 * have to be in the sample before this runs.
 */
import { Accounts } from '../../contract/accounts/kinds.ts'
import type { UsrRole } from '../../contract/accounts/user.ts'
import { Employees, Students } from '../../contract/people/kinds.ts'
import type { Sample } from '../sample/sample.ts'
import { allOffices, assignRoles } from './roleLists.ts'

/** The sign-ins that people are told about; the sample school has more. */
export const signIns = (
  'operator principal teacher parent student driver nurse doctor librarian finance counsellor admissions ' +
  'receptionist tailor inventory transport attendance leaves newcomer'
).split(' ')

/** Sign-ins and who they are in their school. */
export default function accounts(sample: Sample) {
  const { store, add, at, year } = sample
  // The name has to be that of an employee in the sample. The role then refers to the person by
  // teacherID, which differs from the record's own _id.
  const employee = (name: string) => ({
    employee: true,
    employeeId: sample.employee(name).teacherID,
  })
  const student = (name: string) => sample.student(name).studentID
  // The year is part of a class's id: 5-A becomes GRN, the year and 5-A, joined by hyphens. Routes
  // are named in the same way.
  const classId = (name: string) => `GRN-${year}-${name}`

  // Without a school the account gets no role record. The id is the user name after "user-", which
  // other sample data and the tests rely on.
  const account = (
    username: string,
    userName: string,
    school?: string,
    role: Partial<UsrRole> = {},
    resetpwd?: true,
  ) => {
    // All of them are mothers, who stand second. The school had their numbers.
    const children = (role.parentOf ?? []).map(id => sample.get(Students, `${school}-${id}`))
    // Makes a map from each child's _id to one field of its second contact, index 1. Two children
    // give two entries, and a role without parentOf gives an empty map. A child listed in parentOf
    // must have that second contact with both fields, or this throws.
    const ofMothers = (field: '_id' | 'mobileNo') =>
      Object.fromEntries(children.map(({ _id, contact }) => [_id, contact![1]![field]!]))
    const user = add(Accounts, {
      _id: `user-${username}`,
      username,
      emails: [{ address: `${username}@orbilane.example`, verified: true }],
      createdAt: at(-200),
      profile: { userName, schoolID: school, resetpwd },
      contactIds: ofMothers('_id'),
      letInBy: ofMothers('mobileNo'),
    })
    // The given role is spread last, so it wins over the fields set here.
    if (school)
      assignRoles(store, { _id: `role-${username}`, userId: user._id, schoolId: school, oDate: at(-200), ...role })
  }

  account('operator', 'Oscar Lemos')
  // The role of the operator is stored on the account without a scope, which is the kind that the
  // derived roles of an account keep. The role record is made by hand because account was called
  // without a school, so the profile names none.
  store.update(Accounts, 'user-operator', { set: { roles: [{ role: 'super-admin' }] } })
  assignRoles(store, { _id: 'role-operator', userId: 'user-operator', schoolId: 'GRN', oDate: at(-200) })
  account('newcomer', 'Noor Bakshi')

  // The key is the user name to sign in with, and the first entry must match an employee's name
  // exactly, since employee looks it up.
  const people: Record<string, [name: string, role: Partial<UsrRole>]> = {
    principal: ['Meenakshi Rao', allOffices],
    teacher: ['Asha Sundaram', { teacher: true, primaryApprover: true, primaryApproverOf: [classId('5-A')] }],
    driver: ['Ramesh Yadav', { driver: true, driverOf: classId('Route1') }],
    nurse: ['Anjali Thomas', { nurse: true }],
    doctor: ['Ravi Kulkarni', { doctor: true }],
    librarian: ['Kavita Nair', { librarian: true }],
    finance: ['Dinesh Agarwal', { feeMgmt: true }],
    counsellor: ['Usha Pillai', { counsellor: true }],
    admissions: ['Pooja Malhotra', { admissions: true }],
    receptionist: ['Mary Kurian', { receptionist: true }],
    tailor: ['Rehana Ansari', { tailor: true }],
    inventory: ['Jagdish Mehta', { inventory: true }],
    transport: ['Sanjay Pawar', { fleetMgmt: true }],
    attendance: ['Mohini Kale', { attendanceemp: true, attendancestd: true }],
    leaves: ['Harish Menon', { leaveMgmt: true }],
    staffparent: [
      'Nandini Reddy',
      { teacher: true, parent: true, parentOf: [student('Trisha Reddy'), student('Bhuvan Reddy')] },
    ],
  }
  // Everybody in the table is an employee of GRN. What the table says comes after that and could
  // override it.
  for (const [username, [name, role]] of Object.entries(people))
    account(username, name, 'GRN', { ...employee(name), ...role })
  // The last argument sets resetpwd, which makes this the account that must choose another
  // password first.
  account('locked', 'Tarun Bose', 'GRN', { ...employee('Tarun Bose'), teacher: true }, true)

  // The names are turned into student ids without the school in front. account puts it back when
  // it looks the children up.
  account('parent', 'Deepa Krishnan', 'GRN', {
    parent: true,
    parentOf: ['Ishaan Krishnan', 'Diya Krishnan', 'Rohan Krishnan'].map(student),
  })
  account('parent2', 'Salma Sheikh', 'GRN', { parent: true, parentOf: [student('Zoya Sheikh')] })
  account('student', 'Kabir Anand', 'GRN', { student: true, studentId: student('Kabir Anand') })

  // In each of these schools the employee E101 holds all offices, and the user name is the
  // school's id in small letters: MINI gives mini and user-mini.
  for (const school of ['MINI', 'OWN', 'SHUT']) {
    const { teacherName, teacherID } = sample.get(Employees, `${school}-E101`)
    account(school.toLowerCase(), teacherName, school, {
      employee: true,
      employeeId: teacherID,
      ...allOffices,
    })
  }
}
