/*
 * Takes the rows of an employee or student list into the records, and turns the records back into
 * rows. The column maps near the top serve both ways: fieldsIn renames a row's cells to record
 * fields, and cellsOf does the reverse. A load looks the person up by ID, makes a bare record
 * where there is none, adds its notes and hands the cells to save at the end. The notes compare
 * the row with the record as it was found, so they come before the save.
 */
import { dateOf, today } from '../../contract/days.ts'
import { isSameId } from '../../contract/ids.ts'
import { perhapsAnother } from '../../contract/people/contacts.ts'
import type { Teacher } from '../../contract/people/employee.ts'
import { Employees, Students } from '../../contract/people/kinds.ts'
import type { ContactSchema, Student } from '../../contract/people/student.ts'
import { outdated } from '../../contract/people/userIds.ts'
import type { Given } from '../../contract/sheets/reading.ts'
import { sheetLayouts } from '../../contract/sheets/sheets.ts'
import { activity, withId } from '../../contract/words.ts'
import { idsOn } from '../accounts/userIds.ts'
import { type Context, once, wrong } from '../core/rights/access.ts'
import {
  assertCalled,
  type Batch,
  called,
  changesIn,
  type Held,
  offered,
  type Row,
  read,
  type Sheets,
  save,
  unemptied,
} from '../sheets/sheets.ts'
import { elsewhere } from './contacts.ts'
import { addEmployee } from './employees.ts'
import { addStudent } from './students.ts'

/** Somebody new gets the bare record first; the cells then change it by the rules that hold for the office's forms. */

/** The field of each column that is stored as it stands. */
const employeeFields = {
  name: 'teacherName',
  phone: 'phoneNo',
  mobile: 'mobileNo',
  mail: 'mailID',
  address: 'address',
  dob: 'dob',
  designation: 'designation',
  category: 'otherRole',
  maritalStatus: 'mStatus',
  highestGraduation: 'hgrad',
  contactName: 'Contact',
  relation: 'Relation',
  contactMobile: 'Rmobno',
} as const satisfies { [Column in keyof Row<'employees'>]?: keyof Teacher }

/**
 * Admission number, gender, DOJ, type, photo, status, house and contacts are left out, since load
 * and studentRow treat them on their own. The name is here for the way out; on the way in, load
 * sets studentName once more with a check.
 */
const studentFields = {
  name: 'studentName',
  aadhaar: 'aadharID',
  altId: 'emisNo',
  otherId: 'otherID',
  dob: 'dob',
  bloodGroup: 'bg',
  community: 'com',
  caste: 'caste',
  casteCertificate: 'casteCertificateNo',
  religion: 'rel',
  nationality: 'nat',
  motherTongue: 'mt',
  address: 'address',
  mail: 'mailID',
  mobile: 'studentMobileNo',
} as const satisfies { [Column in keyof Row<'students'>]?: keyof Student }

/**
 * The columns of both contacts lead to the same field names, so mobile2 becomes mobileNo just as
 * mobile1 does. That lets contactsAfter put a row's first contact into the second place.
 */
const contactFields = (number: 1 | 2) =>
  ({
    [`name${number}`]: 'name',
    [`relation${number}`]: 'relation',
    [`mobile${number}`]: 'mobileNo',
    [`phone${number}`]: 'phoneNo',
    [`mail${number}`]: 'mailID',
    [`office${number}`]: 'offAddress',
    [`occupation${number}`]: 'occu',
    [`qualification${number}`]: 'qual',
  }) as const satisfies Record<string, keyof ContactSchema>
const [ofFirst, ofSecond] = [contactFields(1), contactFields(2)]

/**
 * A column that the row lacks still gives its field, with undefined as the value: a row of only {
 * mobile: '98' } gives studentMobileNo '98' and undefined for the rest.
 */
const fieldsIn = (row: Given, fields: Record<string, string>) =>
  Object.fromEntries(Object.entries(fields).map(([column, field]) => [field, row[column]]))

const cellsOf = <F extends string>(record: Held<Record<NoInfer<F>, string>>, fields: Record<string, F>) =>
  Object.fromEntries(Object.entries(fields).map(([column, field]) => [column, record[field]]))

/**
 * What a list says of a mother is about her, also where the father stands first. In a row that was brought the place tells,
 * unless the two have changed theirs. Who is called otherwise there is the same person.
 */
function contactsAfter(context: Context, row: Row<'students'>, known: Student, batch: Batch<Row<'students'>>) {
  const { was, note } = batch
  // A copy of the array, so that the places set below don't change the known record, which load
  // still compares with afterwards.
  const contacts = [...(known.contact ?? [])]
  let isNews = false
  for (const [place, fields] of [ofFirst, ofSecond].entries()) {
    if (!Object.keys(fields).some(column => (row as Given)[column] !== undefined)) continue
    const said: ContactSchema = changesIn(fieldsIn(batch.said, fields))
    isNews = true
    const isSaid = (at: number, field: 'name' | 'relation') =>
      !!said[field] && isSameId(contacts[at]?.[field], said[field])
    // Where was is set, the name has to fit as well as the relation; otherwise the relation
    // decides alone. A cell that says nothing fits nobody.
    const isMeant = (at: number) => isSaid(at, 'relation') && (!was || isSaid(at, 'name'))
    // The row's own place is tried first, then the other one. With father and mother on record and
    // a first contact given as the mother, place 0 doesn't fit and 1 does, so her cells go to
    // contacts[1]. Where neither fits, the row's place stands.
    const at = [place, 1 - place].find(isMeant) ?? place
    const now = { ...contacts[at], ...said }
    const student = { ...known, idWithAccess: idsOn(context, known) }
    if (perhapsAnother(student, now)) note(sameContact)
    contacts[at] = now
  }
  // Array.from also visits holes, which map would skip: a student without contacts whose row names
  // only the second one gets an empty first contact. Undefined tells load that the row has no
  // contact column.
  return isNews ? Array.from(contacts, each => each ?? {}) : undefined
}

const sameContact =
  'A contact with another name or relation is the same person, with the same user id. Somebody else in that place is entered on the student’s own page.'
const stillIn = 'These user ids came in by what changes, and stay. A stranger’s is taken off on the record’s own page:'
const keepsFormer = 'These have the former contact or address too, and keep it:'
const turned = {
  Active:
    'Who is active again comes back today, and is in no class or group yet. Who never left is made active on his or her own page.',
  Inactive: 'Who is inactive now has the last day today. Another one is entered under “Left School” on the own page.',
}

const isActive = (status: keyof typeof turned) => status === 'Active'

function noteTurn(
  { status: before }: Student | Teacher,
  { status }: Row<'students' | 'employees'>,
  note: Batch['note'],
) {
  // A missing status on the record counts as inactive, and an empty cell notes nothing. With true
  // on the record, Active is silent and Inactive gives the note about the last day.
  if (status && isActive(status) !== !!before) note(turned[status])
}

/** A list changes numbers and addresses, and takes no access from whoever came in by them. */
function noteStaying<T extends Student | Teacher>(context: Context, known: T, next: T, note: Batch['note']) {
  const ids = outdated({ ...known, idWithAccess: idsOn(context, known) }, next)
  if (ids.length)
    note(
      stillIn,
      ids.map(({ username, way }) => `${username} by ${way}`),
    )
}

/** A new record can't do without it. */
function needed(cell: string | null | undefined, what: string) {
  if (!cell) throw wrong(`${what} is missing.`)
  return cell
}

/**
 * The bare record starts today even where the row has a DOJ. That date goes to save with the other
 * cells at the end of load; here only its absence is noted.
 */
function joining({ school }: Context, doj: string | null | undefined, note: Batch['note']) {
  if (!doj) note('Who is new here and has no DOJ joins the school today.')
  return { schoolID: school()._id, doj: dateOf(today()), status: true }
}

function newEmployee(context: Context, { teacherID, altId, name, doj }: Row<'employees'>, note: Batch['note']) {
  return addEmployee(context.store, {
    ...joining(context, doj, note),
    teacherID,
    empID: altId || teacherID,
    teacherName: needed(name, 'Employee Name'),
  })
}

function newStudent(context: Context, { studentID, admissionNo, name, doj }: Row<'students'>, note: Batch['note']) {
  return addStudent(context.store, {
    ...joining(context, doj, note),
    studentID,
    admissionNo: admissionNo || studentID,
    studentName: needed(name, 'Student Name'),
  })
}

const employeeRow = (each: Teacher) => ({
  ...cellsOf(each, employeeFields),
  teacherID: each.teacherID,
  altId: each.empID,
  doj: each.doj,
  status: activity(each.status),
  gender: offered(sheetLayouts.employees.columns.gender, each.gender),
  graduation: offered(sheetLayouts.employees.columns.graduation, each.grad),
})

// Spreading so many cells takes ten times as long.
const studentRow = once((each: Student) =>
  Object.assign(
    cellsOf(each, studentFields),
    cellsOf(each.contact?.[0] ?? {}, ofFirst),
    cellsOf(each.contact?.[1] ?? {}, ofSecond),
    { studentID: each.studentID, admissionNo: each.admissionNo, doj: each.doj, status: activity(each.status) },
    { house: each.house?.badgeId, photo: each.picture },
    { gender: offered(sheetLayouts.students.columns.gender, each.gender) },
    { studentType: offered(sheetLayouts.students.columns.studentType, each.sType) },
  ),
)

export const sheets: Sheets = {
  employees: {
    unique: 'altId',
    load(context, row, { was, note }) {
      const known = called(context.store, Employees, 'teacherID', row.teacherID) ?? newEmployee(context, row, note)
      noteStaying(context, known, { ...known, ...changesIn({ mobileNo: row.mobile, mailID: row.mail }) }, note)
      if (!was) assertCalled(row.teacherID, row.name, known.teacherName)
      noteTurn(known, row, note)
      const cells = {
        ...fieldsIn(row, employeeFields),
        empID: row.altId,
        gender: row.gender,
        doj: row.doj,
        grad: row.graduation,
        status: read(row.status, isActive),
      }
      save(context, Employees, known, cells)
    },
    rows: ({ store }) => store.find(Employees).map(employeeRow),
  },

  students: {
    unique: 'admissionNo',
    load(context, row, batch) {
      const { was, note } = batch
      const known = called(context.store, Students, 'studentID', row.studentID) ?? newStudent(context, row, note)
      if (!was) assertCalled(row.studentID, row.name, known.studentName)
      noteTurn(known, row, note)
      const contact = contactsAfter(context, row, known, batch)
      const own = changesIn({ studentMobileNo: row.mobile, mailID: row.mail, contact })
      noteStaying(context, known, { ...known, ...own }, note)
      // Relatives with a row of their own in this batch are left out of the note, as their rows
      // speak for themselves. A null address is passed on as undefined.
      const family = elsewhere(context, known, { contact, address: row.address ?? undefined })
        .map(({ student }) => student)
        .filter(({ studentID }) => !batch.rows.some(each => isSameId(each.studentID, studentID)))
      if (family.length)
        note(
          keepsFormer,
          family.map(each => withId(each.studentName, each.studentID)),
        )
      // The later key wins, so the checked studentName replaces the one from fieldsIn. A missing
      // house column gives undefined, and a null cell gives a house whose badgeId is undefined.
      // With a code, the other fields are still those of the former house; the stamp in the
      // students' rules works them out from the new badge.
      const cells = {
        ...fieldsIn(row, studentFields),
        admissionNo: row.admissionNo,
        gender: row.gender,
        doj: row.doj,
        sType: row.studentType,
        picture: row.photo,
        studentName: unemptied(row.name, 'Student Name'),
        status: read(row.status, isActive),
        house: row.house === undefined ? undefined : { ...known.house, badgeId: row.house ?? undefined },
        contact,
      }
      save(context, Students, known, cells)
    },
    rows: ({ store }) => store.find(Students).map(studentRow),
  },
}
