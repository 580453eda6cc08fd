import type { RoleList } from '../accounts/user.ts'
import type { Doc } from '../collections.ts'
import { type CalendarDate, toCome } from '../days.ts'
import { amount, choice, day, hidden, lines, moment, type RecordOf, record, required, text } from '../fields.ts'
import { kind, shaped } from '../kind.ts'
import type { PersonKind } from '../people/person.ts'

export const idlibMainSchema = record({
  schoolID: required(text('School', hidden)),
  /** The library's own number. */
  bookId: text('Book Id'),
  bookTitle: text('Book Title'),
  bookAuthor: text('Author'),
  bookDescription: lines('Synopsis'),
  bookCategory: text('Category/Genre'),
  bookSubCategory: text('Sub Category/Genre'),
  bookISBNCode: text('ISBN Code'),
  bookLanguage: text('Language'),
  bookPublisher: text('Publisher'),
  bookPublishYear: text('Published Year(YYYY)', { like: /^\d{4}$/, message: 'is not a year like 2026' }),
  bookPurchaseDate: text('Purchase Date (YYYY-MM-DD)', {
    like: /^(19|20)\d\d-\d\d-\d\d$/,
    message: 'is not a date like 2026-05-31',
  }),
  bookPurchasePrice: amount('Purchase Price', { min: 0 }),
  bookStatus: choice('Status of Book', ['Active', 'Retired', 'Disposed'], { input: 'radio' }),
})

export interface Book extends Doc, RecordOf<typeof idlibMainSchema> {
  bookAvailable?: 'Available' | 'InCirculation' | 'Reserved'
  /** Of a book that is lent or held. */
  earliestDtAvailable?: CalendarDate
  creationId?: string
  creationDate?: Date
}

export const Books = kind('LibBooks', {}, 'schoolID', shaped<Book>(idlibMainSchema))

/** What an administrator corrects of a single book. */
export const editedFields = [
  'bookTitle',
  'bookAuthor',
  'bookCategory',
  'bookSubCategory',
  'bookISBNCode',
  'bookPublisher',
  'bookPublishYear',
  'bookPurchaseDate',
  'bookPurchasePrice',
  'bookDescription',
  'bookStatus',
] as const

export interface Borrower {
  /** The id of the student's or employee's record. */
  loanerInternalId: string
  /** Their number in the school. */
  loanerId: string
  loanerName: string
  personType: PersonKind
  classId: string[]
}

/** A loan, a hold or a request. It lasts for as long as it is open. */
export interface Lending extends Doc, Borrower, Pick<Book, 'schoolID' | 'bookId' | 'bookTitle' | 'bookAuthor'> {
  recType: 'Allotted' | 'Reserved' | 'Requested'
  bookInternalId: string
  creationDate: Date
  /** When a loan is due. */
  returnDate?: CalendarDate
  /** The last day of a hold. */
  pickupBy?: CalendarDate
}

export const Lendings = kind('LibBooksTran', {}, 'schoolID', shaped<Lending>())

/** As the reports tell of it: the borrower may have left the school since. */
export type ReportedLending = Lending & { hasLeft: boolean }
/** `aging` counts the days since it was due. */
export type AgingRow = ReportedLending & { aging: number }
export type WaitingRow = ReportedLending & Pick<Book, 'bookPublisher' | 'bookPublishYear' | 'bookISBNCode'>

/** For how many days a book is lent, and held. */
export interface LibraryDays {
  return: number
  reserve: number
}
export const usualDays: LibraryDays = { return: 7, reserve: 7 }

/** The form with which a book is issued. Student and employee go by their numbers in the school. */
export const idlibAssignSchema = record({
  schoolID: required(text('School', hidden)),
  creationId: text('', hidden),
  creationDate: moment('', hidden),
  bookInternalId: required(text('Book', hidden)),
  bookId: text('', hidden),
  bookTitle: text('', hidden),
  personType: required(choice('Person type', ['Student', 'Staff'], { input: 'radio' })),
  studentID: text('Student', {
    input: 'search',
    placeholder: 'Select',
    choices: { pick: 'stdlist' },
    when: { personType: 'Student' },
  }),
  staffID: text('Staff', {
    input: 'search',
    placeholder: 'Select',
    choices: { pick: 'teachlist' },
    when: { personType: 'Staff' },
  }),
  returnDate: required(day('Return Date', toCome)),
})

/** Those for whom a user borrows. A key is the id behind "S" for a student or "T" for an employee. */
export function personsOf({ student, parent, stdlist = [], empId, empIdf, empName = '' }: RoleList = {}) {
  const students = stdlist.map(
    ({ id, studentName }) => ({ key: `S${id}`, kind: 'Student', id, name: studentName }) as const,
  )
  const all = [
    ...(student ? students.slice(0, 1) : []),
    ...(empId && empIdf ? [{ key: `T${empIdf}`, kind: 'Staff', id: empIdf, name: empName } as const] : []),
    ...(parent ? students : []),
  ]
  return [...new Map(all.map(person => [person.key, person])).values()]
}

/** Whether a loan, hold or request is one of these persons'. */
export const isTheirs = (persons: ReturnType<typeof personsOf>, { loanerInternalId, personType }: Borrower) =>
  persons.some(({ kind, id }) => kind === personType && id === loanerInternalId)

/** A book that is retired or disposed of stays in the catalogue, but is not to be had. */
export const isInUse = ({ bookStatus }: Book) => bookStatus === 'Active'
