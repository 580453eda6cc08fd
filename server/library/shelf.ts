import { addDays, dateOf } from '../../contract/days.ts'
import { type Book, type Borrower, isInUse, type Lending } from '../../contract/library/books.ts'
import { Books, Lendings } from '../../contract/library/kinds.ts'
import type { Teacher } from '../../contract/people/employee.ts'
import { cacheOf, type PersonKind } from '../../contract/people/person.ts'
import type { Student } from '../../contract/people/student.ts'
import { isOn } from '../../contract/setup/features.ts'
import { Schools } from '../../contract/setup/kinds.ts'
import { familyOf, type Notice, notify, usersOfEmployee } from '../core/outgoing/notify.ts'
import { takeBackNews } from '../core/outgoing/told.ts'
import type { Records } from '../core/records/records.ts'
import { wrong } from '../core/rights/access.ts'

/** The only place in which a book's availability changes, so that it always agrees with its one loan or hold. */

export const studentAsBorrower = ({ _id, studentID, studentName = '', currClasses = [] }: Student): Borrower => ({
  loanerInternalId: _id,
  loanerId: studentID,
  loanerName: studentName,
  personType: 'Student',
  classId: currClasses.flatMap(each => (each.type === 'Main' && each.classId) || []),
})

export const employeeAsBorrower = ({ _id, teacherID, teacherName }: Teacher): Borrower => ({
  loanerInternalId: _id,
  loanerId: teacherID,
  loanerName: teacherName,
  personType: 'Staff',
  classId: [],
})

export const lendingsOf = (store: Records, book: Book) => store.find(Lendings, { bookInternalId: book._id })

/** The loan or hold that a book is out on. */
export const outOn = (store: Records, book: Book) => lendingsOf(store, book).find(each => each.recType !== 'Requested')

const isRequestOf =
  ({ personType, loanerInternalId }: Pick<Borrower, 'personType' | 'loanerInternalId'>) =>
  (each: Lending) =>
    each.recType === 'Requested' && each.personType === personType && each.loanerInternalId === loanerInternalId

export const isForLeaver = (store: Records, { personType, loanerInternalId }: Lending) =>
  !store.get(cacheOf[personType], loanerInternalId)?.status

export function assertActive(book: Book) {
  if (!isInUse(book)) throw wrong('This book is not in use, and can’t be lent.')
}

type Terms = Borrower &
  Pick<Lending, 'recType' | 'returnDate' | 'pickupBy'> &
  Partial<Pick<Lending, '_id' | 'creationDate'>>

export const note = (store: Records, { _id, schoolID, bookId, bookTitle, bookAuthor }: Book, terms: Terms) =>
  store.put(Lendings, {
    creationDate: new Date(),
    ...terms,
    bookInternalId: _id,
    schoolID,
    bookId,
    bookTitle,
    bookAuthor,
  })

function takeOut(store: Records, book: Book, terms: Terms) {
  note(store, book, terms)
  // Whoever has asked for the book waits until he has it: a hold may still come to nothing.
  const hasWaited = terms.recType === 'Allotted' && lendingsOf(store, book).find(isRequestOf(terms))
  if (hasWaited) store.remove(Lendings, hasWaited._id)
  // That it is back no longer holds.
  for (const { _id } of lendingsOf(store, book)) takeBackNews(store, _id)
  const set: Partial<Book> = terms.pickupBy
    ? { bookAvailable: 'Reserved', earliestDtAvailable: dateOf(addDays(terms.pickupBy, 1)) }
    : { bookAvailable: 'InCirculation', earliestDtAvailable: terms.returnDate }
  store.update(Books, book._id, { set })
}

/** Lends or holds a book that stands on the shelf. */
export function takeFromShelf(store: Records, book: Book, terms: Terms) {
  assertActive(book)
  if (book.bookAvailable !== 'Available') throw wrong('This book is no longer available.')
  takeOut(store, book, terms)
}

export function lendHeld(
  store: Records,
  { _id, pickupBy: _ended, creationDate: _held, ...hold }: Lending,
  returnDate: Lending['returnDate'],
) {
  const book = store.need(Books, hold.bookInternalId)
  assertActive(book)
  store.remove(Lendings, _id)
  takeOut(store, book, { ...hold, recType: 'Allotted', returnDate })
}

const isOpen = (store: Records, schoolId: string) => isOn('library', { school: store.get(Schools, schoolId) })

/** Ends the loan or hold, and tells those who have asked for the book. They go on waiting: only one of them will get it. */
export function putOnShelf(store: Records, book: Book, isNews = true) {
  store.update(Books, book._id, { set: { bookAvailable: 'Available' }, unset: ['earliestDtAvailable'] })
  if (!isInUse(book)) return endAll(store, book, 'is no longer lent.')
  const ended = outOn(store, book)
  if (ended) store.remove(Lendings, ended._id)
  const where = isOpen(store, book.schoolID) ? 'Reserve it under "Library"' : 'Ask for it at the library'
  for (const request of lendingsOf(store, book))
    if (isForLeaver(store, request)) store.remove(Lendings, request._id)
    else if (isNews && (!ended || !isRequestOf(ended)(request)))
      remind(store, request, `has come back. ${where}, unless somebody else has been quicker.`, book._id)
}

/** Only its borrower gives up a hold or a request, so they go with a deleted one. A loan stays until the book is back. */
export function giveUpHolds(store: Records, personType: PersonKind, loanerInternalId: string) {
  for (const { _id, recType, bookInternalId } of store.find(Lendings, { personType, loanerInternalId }))
    if (recType === 'Reserved') putOnShelf(store, store.need(Books, bookInternalId))
    else if (recType === 'Requested') store.remove(Lendings, _id)
}

export function discard(store: Records, book: Book) {
  endAll(store, book, 'is no longer in the library.')
  store.remove(Books, book._id)
}

function endAll(store: Records, book: Book, news: string) {
  for (const lending of lendingsOf(store, book)) {
    if (lending.recType !== 'Allotted') tell(store, lending, news)
    store.remove(Lendings, lending._id)
  }
}

/** Tells the borrower, and a student's parents, something about the book. Answers how many people that reached. */
export function tell(
  store: Records,
  { schoolID, personType, loanerInternalId, loanerName, bookTitle, bookId }: Lending,
  news: string,
  about?: Notice['about'],
  record?: string,
) {
  const users = (personType === 'Student' ? familyOf : usersOfEmployee)(store, loanerInternalId)
  return notify(store, users, {
    schoolId: schoolID,
    from: 'Library',
    text: `For ${loanerName}: the book "${bookTitle}" (${bookId}) ${news}`,
    // A school that closes the library to its users still tells them to bring a book back.
    opens: isOpen(store, schoolID) ? { page: 'library', record } : undefined,
    about,
  })
}

/** The same where something is left to do: it stands once, however often it is said, and goes with the loan or the request. */
export function remind(store: Records, lending: Lending, news: string, record?: string) {
  takeBackNews(store, lending._id)
  return tell(store, lending, news, { cache: Lendings.cache, id: lending._id }, record)
}
