/*
 * Keeps the book catalogue of the library: who may read and edit books, what a change to a book
 * does to its lendings, and how a sheet of books is loaded. Rows of a sheet go through load to
 * insertRow or deleteRow, which find the book meant, check it and write or discard it. The follow
 * step then carries a changed book over to its loans, holds and requests. Availability is taken
 * from a row only for a new book.
 */
import { checkRecord } from '../../contract/check.ts'
import { type Book, editedFields, idlibMainSchema, isInUse } from '../../contract/library/books.ts'
import { Books, Lendings } from '../../contract/library/kinds.ts'
import { librarians } from '../../contract/library/roles.ts'
import { sheetLayouts } from '../../contract/sheets/sheets.ts'
import { newId } from '../core/records/records.ts'
import { type Context, type Handlers, only, signedIn, wrong } from '../core/rights/access.ts'
import { finds } from '../core/rights/features.ts'
import { rule } from '../core/rights/rules.ts'
import { type Publishers, records } from '../core/wire/live.ts'
import { heldRows, loadSheet } from '../sheets/loader.ts'
import { after, alike, called, changesIn, found, type Row, type Sheet, unemptied } from '../sheets/sheets.ts'
import { discard, lendingsOf, outOn, putOnShelf, tell } from './shelf.ts'

export const librarian = only(librarians)

/**
 * Loans, holds and requests show a book as it is named now. Nobody is to come for one that has gone out of use, or to bring
 * one that is disposed of: it was lost.
 */
function follow({ store }: Context, book: Book | undefined) {
  // Without a book there is nothing left to rename or to put back.
  if (!book) return
  const { bookId, bookTitle, bookAuthor } = book
  for (const lending of lendingsOf(store, book)) store.put(Lendings, { ...lending, bookId, bookTitle, bookAuthor })
  // A lent book is given up only when it is disposed of; with any other status it is still
  // expected back. A reserved one goes back to the shelf as soon as isInUse no longer holds.
  const isLost = book.bookAvailable === 'InCirculation' && book.bookStatus === 'Disposed'
  const loan = isLost && outOn(store, book)
  // Told before the book is put on the shelf below, while the loan just looked up still says who
  // has it.
  if (loan) tell(store, loan, 'has been written off. The library no longer waits for it.')
  if (isLost || (book.bookAvailable === 'Reserved' && !isInUse(book))) putOnShelf(store, book)
}

export const rules = [
  rule(Books, {
    read: [
      { who: librarians },
      {
        who: 'signedIn',
        // Those who aren't librarians see the books only where the library feature is found for
        // them, and then just the fields listed.
        if: context => finds(context, 'library'),
        fields: [
          'bookId',
          'bookTitle',
          'bookAuthor',
          'bookDescription',
          'bookISBNCode',
          'bookLanguage',
          'bookPublisher',
          'bookPublishYear',
          'bookStatus',
          'bookAvailable',
          'earliestDtAvailable',
        ],
      },
    ],
    update: [{ who: ['admin'], fields: editedFields }],
    follow,
  }),
]

export const publications: Publishers = {
  libBookList: librarian((_, schoolID) => [records(Books, { schoolID })]),
  libBookListAll: signedIn((_, schoolID) => [records(Books, { schoolID })]),
}

export const catalogueOf = ({ store, school }: Context) =>
  store.find(Books, { schoolID: school()._id }, { sort: { bookId: 1 } })

/** A book that comes into the catalogue may be out already. From then on only the desk says where it is. */
function arrival({ asker }: Context, bookAvailable: Row<'books'>['bookAvailable']): Partial<Book> {
  // An empty cell passes and becomes 'Available'. A value such as 'Reserved' is refused, because a
  // hold needs a lending that names its borrower, and a row brings none.
  if (bookAvailable && bookAvailable !== 'Available' && bookAvailable !== 'InCirculation')
    throw wrong('Availability: a new book is "Available" or "InCirculation".')
  return {
    bookAvailable: bookAvailable === 'InCirculation' ? bookAvailable : 'Available',
    creationId: asker.userId,
    creationDate: new Date(),
  }
}

/** The book that a row means. Without the internal id, only the same title says that it is the one which bears its number. */
function bookIn({ store }: Context, { _id, bookId, bookTitle }: Row<'books'>) {
  // An internal id settles it alone, whatever number and title the row has. Without one, a row
  // with a number and no title means the book of that number; a differing title gives undefined,
  // and insertRow then treats the row as a new book.
  if (_id) return found(store.get(Books, _id), `book with the internal id ${_id}`)
  const namesake = bookId ? called(store, Books, 'bookId', bookId) : undefined
  return namesake && (bookTitle === undefined || namesake.bookTitle === bookTitle) ? namesake : undefined
}

/**
 * Taking bookAvailable out of the cells keeps it from changing a known book; it reaches arrival
 * only when the book is new.
 */
function insertRow(context: Context, { action: _, _id, bookAvailable, ...cells }: Row<'books'>) {
  const { store } = context
  const known = bookIn(context, { _id, ...cells })
  const bookId = after(cells.bookId, known?.bookId)
  if (!bookId || !after(cells.bookTitle, known?.bookTitle)) throw wrong('A book needs its Book Id and its Book Title.')
  // Catches a new book with a number in use as well as a known one renumbered onto another. With
  // no known book its id is undefined, so any namesake is refused.
  const namesake = called(store, Books, 'bookId', bookId)
  if (namesake && namesake._id !== known?._id) throw wrong(`Book Id ${bookId} belongs to "${namesake.bookTitle}".`)

  const book = { ...(known ?? arrival(context, bookAvailable)), ...changesIn(cells) }
  // The row's status comes first, then the stored one, then 'Active' for a new book.
  const bookStatus = unemptied(cells.bookStatus, 'Status') ?? known?.bookStatus ?? 'Active'
  const { value, problems } = checkRecord(idlibMainSchema, { ...book, bookStatus, schoolID: context.school()._id })
  if (problems) throw wrong(problems.map(problem => problem.text).join('. '))
  // The checked values go over the raw ones, and the known `_id` is kept so that a changed number
  // doesn't make a second book.
  store.put(Books, { ...book, ...value, _id: known?._id ?? newId() } as Book)
}

/**
 * The internal id wins if both are given. Only a loan, recType 'Allotted', stops the deletion; a
 * hold or request doesn't.
 */
function deleteRow({ store }: Context, { _id, bookId }: Row<'books'>) {
  if (!_id && !bookId) throw wrong('A book is deleted by its Internal Id or its Book Id.')
  const named = _id ? store.get(Books, _id) : called(store, Books, 'bookId', bookId!)
  const book = found(named, `book ${bookId ?? _id}`)
  const loan = lendingsOf(store, book).find(each => each.recType === 'Allotted')
  if (loan) throw wrong(`"${book.bookTitle}" is lent to ${loan.loanerName}.`)
  discard(store, book)
}

/**
 * Two rows about one book have to get the same key, so a number is first turned into the internal
 * id of the book that bears it. A number not yet in the catalogue is its own key.
 */
const sheet: Sheet<Row<'books'>> = {
  unique: 'bookId',
  // The number may change, the internal id doesn't.
  key: ({ _id, bookId }, { store }) =>
    _id ?? (bookId ? (alike(store, Books, 'bookId', bookId)?._id ?? bookId) : undefined),
  // Any action other than 'Delete' adds or changes, and insertRow finds out which.
  load: (context, row) => (row.action === 'Delete' ? deleteRow(context, row) : insertRow(context, row)),
  rows: catalogueOf,
}
const bookSheet = { layout: sheetLayouts.books, sheet, classId: '' }

/**
 * Handing out the rows and loading them use the same bookSheet, so a sheet that was fetched fits
 * when it is loaded again.
 */
export const methods: Handlers = {
  delLibBook: only(['admin'])(({ store }, _school, id) => discard(store, store.need(Books, id))),
  returnLibBook: librarian(context => heldRows(context, bookSheet)),
  loadLibBook: librarian((context, batch) => loadSheet(context, bookSheet, batch)),
}
