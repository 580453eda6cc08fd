/*
 * Gives managers two exports of students, as rows of text under readable headings. One has a row
 * per student with the fuller details, the other a row per line on a class's list, so a student in
 * two classes stands in two rows. Both gather their cells from the same small helpers and send
 * them through `flat`, which writes days as text and empty cells as ''.
 */
import { Classes } from '../../contract/classes/kinds.ts'
import { hasLeft } from '../../contract/classes/stays.ts'
import { namesOf } from '../../contract/classes/years.ts'
import { type AnyDay, addDays, dayOf } from '../../contract/days.ts'
import { Students } from '../../contract/people/kinds.ts'
import type { ContactSchema, Student } from '../../contract/people/student.ts'
import { activity } from '../../contract/words.ts'
import { type Handlers, managers } from '../core/rights/access.ts'

/** Every record has every heading, in the same order. */
const flat = (cells: Record<string, string | AnyDay | undefined>) =>
  Object.fromEntries(Object.entries(cells).map(([heading, cell]) => [heading, cell ? dayOrText(cell) : '']))
/**
 * Text stays as it is, and all else is taken for a day. `flat` sends only filled cells here, so
 * undefined never arrives.
 */
const dayOrText = (cell: string | AnyDay) => (typeof cell === 'string' ? cell : dayOf(cell))

const identity = (student: Student) => ({
  'Student ID': student.studentID,
  'Admission No': student.admissionNo,
  Name: student.studentName,
  Gender: student.gender,
  'Date of Birth': student.dob,
})

/**
 * Without a contact the cells are undefined but the headings stay: a student with one contact
 * still has an empty 'Relation 2 Name'.
 */
const relation = (number: number, contact: ContactSchema = {}) => ({
  [`Relation ${number} Name`]: contact.name,
  [`Relation ${number} Relationship`]: contact.relation,
  [`Relation ${number} Mobile No`]: contact.mobileNo,
  [`Relation ${number} Mail ID`]: contact.mailID,
  [`Relation ${number} Occupation`]: contact.occu,
})

const whole = (student: Student) => ({
  ...identity(student),
  Status: activity(student.status),
  Class: namesOf(student.currClasses?.filter(each => each.type === 'Main')).join(', '),
  'Date of Joining': student.doj,
  'Last Day': student.dol,
  'Aadhaar No': student.aadharID,
  'EMIS No': student.emisNo,
  'Other Id': student.otherID,
  'Blood Group': student.bg,
  House: student.house?.badgeDesc,
  Community: student.com,
  Caste: student.caste,
  Religion: student.rel,
  Nationality: student.nat,
  'Mother Tongue': student.mt,
  'Student Type': student.sType,
  Address: student.address,
  'Mail ID': student.mailID,
  'Mobile No': student.studentMobileNo,
  ...relation(1, student.contact?.[0]),
  ...relation(2, student.contact?.[1]),
})

export const methods: Handlers = {
  excelLoadData: managers(({ store }) => store.find(Students).map(student => flat(whole(student)))),

  excelLoadDataClsStd: managers(({ store }, { all }) =>
    store.find(Classes).flatMap(aClass =>
      (aClass.studentList ?? []).flatMap<Record<string, string>>(line => {
        const student = store.get(Students, line._id)
        const isActive = aClass.status && student?.status && !hasLeft(line)
        // `all` lets in ended stays and inactive classes too, but a line without a student on
        // record is dropped either way.
        if (!student || !(all || isActive)) return []
        // The `dol` of a line is the first day away, so the last day shown is one earlier: the
        // 10th becomes the 9th.
        return flat({
          Class: aClass.class1,
          Section: aClass.section,
          Year: aClass.year,
          Type: aClass.typeOfClass,
          'Roll No': line.rollNo,
          ...identity(student),
          Status: activity(isActive),
          Joined: line.doj,
          'Last Day': line.dol && addDays(line.dol, -1),
          ...relation(1, student.contact?.[0]),
        })
      }),
    ),
  ),
}
