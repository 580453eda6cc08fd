import { type AnyDay, dateOf, dayOf, today } from '../../contract/days.ts'
import { isSameId } from '../../contract/ids.ts'
import type { Teacher } from '../../contract/people/employee.ts'
import { Employees, Students } from '../../contract/people/kinds.ts'
import type { ContactSchema, Student } from '../../contract/people/student.ts'
import type { Given } from '../../contract/sheets/reading.ts'
import { sheetLayouts } from '../../contract/sheets/sheets.ts'
import { likeness, mayBeSame, plainName } from '../../contract/sheets/whom.ts'
import { activity, withId } from '../../contract/words.ts'
import { type Context, once, wrong } from '../core/rights/access.ts'
import type { Stored } from '../sheets/former.ts'
import {
  alike,
  assertNotRevived,
  called,
  changesIn,
  type Held,
  offered,
  type Row,
  read,
  type Sheets,
  save,
  taken,
  unemptied,
} from '../sheets/sheets.ts'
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

const contactFields = (place: 1 | 2) =>
  ({
    [`name${place}`]: 'name',
    [`relation${place}`]: 'relation',
    [`mobile${place}`]: 'mobileNo',
    [`phone${place}`]: 'phoneNo',
    [`mail${place}`]: 'mailID',
    [`office${place}`]: 'offAddress',
    [`occupation${place}`]: 'occu',
    [`qualification${place}`]: 'qual',
  }) as const satisfies Record<string, keyof ContactSchema>
const [ofFirst, ofSecond] = [contactFields(1), contactFields(2)]

const fieldsIn = (row: Given, fields: Record<string, string>) =>
  Object.fromEntries(Object.entries(fields).map(([column, field]) => [field, row[column]]))

const cellsOf = <F extends string>(record: Held<Record<NoInfer<F>, string>>, fields: Record<string, F>) =>
  Object.fromEntries(Object.entries(fields).map(([column, field]) => [column, record[field]]))

/**
 * A list of the mothers names them first, where the father stands on record. It is about the contact of that relation, or else of
 * that name; who isn't on record yet comes beside the others.
 */
function contactMeant(contacts: readonly ContactSchema[], place: number, { name, relation }: ContactSchema) {
  const isMeant = (each: ContactSchema) =>
    relation && each.relation ? isSameId(relation, each.relation) : !each.name || mayBeSame(name, each.name)
  if (isMeant(contacts[place]!)) return place
  const other = contacts.findIndex(isMeant)
  if (other >= 0) return other
  return name && mayBeSame(name, contacts[place]!.name) ? place : contacts.length
}

/** A row that was brought corrects the contacts in their places. */
function contactsAfter(row: Row<'students'>, known: readonly ContactSchema[] = [], isBrought: boolean) {
  const contacts = [known[0] ?? {}, known[1] ?? {}, ...known.slice(2)]
  for (const [place, fields] of [ofFirst, ofSecond].entries()) {
    const said: ContactSchema = changesIn(fieldsIn(row, fields))
    const at = isBrought ? place : contactMeant(contacts, place, said)
    contacts[at] = { ...contacts[at], ...said }
  }
  return contacts
}

const isActive = (status: 'Active' | 'Inactive') => status === 'Active'

/** A new record can't do without it. */
function needed(cell: string | null | undefined, what: string) {
  if (!cell) throw wrong(`${what} is missing.`)
  return cell
}

type Saying = readonly [cell: string | null | undefined, known: AnyDay | undefined]

interface Claim<R> {
  id: string
  row: R
  /** Those that came with it. */
  rows: readonly R[]
  /** The name on record for the id of a row. */
  ownerOf: (row: R) => string | undefined
  /** Other numbers and the birthday, each with the one on record. */
  marks: readonly Saying[]
  gender: Saying
}

/**
 * A new school may number the pupils of each class 1, 2, 3, and a sister's row may be copied for her brother. Who is called
 * otherwise than the id's owner is the same only where all numbers, birthday and gender agree. Where a row gives no number and no
 * birthday, the first name is enough, unless other rows have another: then it is another class, and both have an Arun.
 */
function assertSame<R extends Given>({ id, row, rows, ownerOf, marks, gender }: Claim<R>) {
  if (likeness(row.name ?? '', ownerOf(row)) === 1) return
  // An admission number that only repeats the id tells nobody apart.
  const isTold = ([cell, known]: Saying) => !!cell && !!known && !isSameId(dayOf(known), id)
  const isOther = [...marks, gender].some(each => isTold(each) && !isSameId(each[0]!, dayOf(each[1]!)))
  const isSame = marks.some(isTold) || rows.every(each => mayBeSame(each.name ?? '', ownerOf(each)))
  if (isOther || !isSame) throw taken(id, ownerOf(row))
}

const joining = ({ school }: Context) => ({ schoolID: school()._id, doj: dateOf(today()), status: true })

function newEmployee(context: Context, { teacherID, altId, name }: Row<'employees'>) {
  return addEmployee(context.store, {
    ...joining(context),
    teacherID,
    empID: altId || teacherID,
    teacherName: needed(name, 'Employee Name'),
  })
}

function newStudent(context: Context, { studentID, admissionNo, name }: Row<'students'>) {
  return addStudent(context.store, {
    ...joining(context),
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
const studentRow = (each: Student) =>
  Object.assign(
    cellsOf(each, studentFields),
    cellsOf(each.contact?.[0] ?? {}, ofFirst),
    cellsOf(each.contact?.[1] ?? {}, ofSecond),
    { studentID: each.studentID, admissionNo: each.admissionNo, doj: each.doj, status: activity(each.status) },
    { house: each.house?.badgeId, photo: each.picture },
    { gender: offered(sheetLayouts.students.columns.gender, each.gender) },
    { studentType: offered(sheetLayouts.students.columns.studentType, each.sType) },
  )

const birthOf = (name: string | undefined, dob: AnyDay) => `${plainName(name)} ${dayOf(dob)}`
const byBirth = once(
  ({ store }) =>
    new Map(store.find(Students).flatMap(each => (each.dob ? [[birthOf(each.studentName, each.dob), each]] : []))),
)

/** Another name or status is asked about in any case. */
const stored = (id: string, schoolID: string, { name: _, status: __, ...cells }: Held<Given>): Stored => ({
  id,
  schoolID,
  cells,
})
export const storedEmployee = (each: Teacher) => stored(each._id, each.schoolID!, employeeRow(each))
export const storedStudent = (each: Student) => stored(each._id, each.schoolID, studentRow(each))

export const sheets: Sheets = {
  employees: {
    unique: ['altId'],
    load(context, row, { was, rows }) {
      const { store } = context
      const known = called(store, Employees, 'teacherID', row.teacherID) ?? newEmployee(context, row)
      const marks: Saying[] = [
        [row.altId, known.empID],
        [row.dob, known.dob],
      ]
      if (!was)
        assertSame({
          id: row.teacherID,
          row,
          rows,
          marks,
          gender: [row.gender, offered(sheetLayouts.employees.columns.gender, known.gender)],
          ownerOf: each => alike(store, Employees, 'teacherID', each.teacherID)?.teacherName,
        })
      assertNotRevived(row.status, row.teacherID, known.status, was)
      save(context, Employees, known, {
        ...fieldsIn(row, employeeFields),
        empID: row.altId,
        gender: row.gender,
        doj: row.doj,
        grad: row.graduation,
        status: read(row.status, isActive),
      })
    },
    rows: ({ store }) => store.find(Employees).map(employeeRow),
    stored({ store, schoolId }, { teacherID }) {
      const known = store.get(Employees, `${schoolId}-${teacherID}`)
      return known && storedEmployee(known)
    },
  },

  students: {
    unique: ['admissionNo'],
    load(context, row, { was, rows }) {
      const { store } = context
      const known = called(store, Students, 'studentID', row.studentID) ?? newStudent(context, row)
      const marks: Saying[] = [
        [row.admissionNo, known.admissionNo],
        [row.altId, known.emisNo],
        [row.dob, known.dob],
      ]
      if (!was)
        assertSame({
          id: row.studentID,
          row,
          rows,
          marks,
          gender: [row.gender, offered(sheetLayouts.students.columns.gender, known.gender)],
          ownerOf: each => alike(store, Students, 'studentID', each.studentID)?.studentName,
        })
      assertNotRevived(row.status, row.studentID, known.status, was)
      save(context, Students, known, {
        ...fieldsIn(row, studentFields),
        admissionNo: row.admissionNo,
        gender: row.gender,
        doj: row.doj,
        sType: row.studentType,
        picture: row.photo,
        studentName: unemptied(row.name, 'Student Name'),
        status: read(row.status, isActive),
        house: row.house === undefined ? undefined : { ...known.house, badgeId: row.house ?? undefined },
        contact: contactsAfter(row, known.contact, !!was),
      })
    },
    rows: ({ store }) => store.find(Students).map(studentRow),
    repeats(context, { studentID, name, dob }) {
      const known = name && dob && byBirth(context).get(birthOf(name, dob))
      if (!known || isSameId(known.studentID, studentID)) return undefined
      return alike(context.store, Students, 'studentID', studentID)
        ? undefined
        : withId(known.studentName, known.studentID)
    },
    stored({ store, schoolId }, { studentID }) {
      const known = store.get(Students, `${schoolId}-${studentID}`)
      return known && storedStudent(known)
    },
  },
}
