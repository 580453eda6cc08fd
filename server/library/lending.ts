/*
 * Lends, holds and takes back the books of the library. Librarians act for a borrower they choose,
 * other users for a person tied to their own role; the borrower, the dates and the limits are
 * checked here, and the shelf functions then change the book and its lendings together. A copy
 * leaves the shelf as Reserved or Allotted, and a hold can turn into a loan, while a Requested
 * lending merely waits for the copy. Two jobs for the desk remind of overdue loans and free the
 * holds that are over.
 */
import { type AnyDay, addDays, dateOf, dayAt, dayOf, formatDay, today, todayAnywhere } from '../../contract/days.ts'
import {
  type Borrower,
  isTheirs,
  type Lending,
  type LibraryDays,
  personsOf,
  usualDays,
} from '../../contract/library/books.ts'
import { Books, Lendings } from '../../contract/library/kinds.ts'
import { librarians } from '../../contract/library/roles.ts'
import type { Teacher } from '../../contract/people/employee.ts'
import { Employees, Students } from '../../contract/people/kinds.ts'
import type { Student } from '../../contract/people/student.ts'
import { counted, withId } from '../../contract/words.ts'
import type { Records } from '../core/records/records.ts'
import { type Context, type Handlers, only, Refused, signedIn, wrong } from '../core/rights/access.ts'
import { finds } from '../core/rights/features.ts'
import { rule } from '../core/rights/rules.ts'
import { type Publishers, records } from '../core/wire/live.ts'
import { employeeNumbered, studentNumbered } from '../sheets/sheets.ts'
import {
  assertActive,
  employeeAsBorrower,
  isForLeaver,
  lendHeld,
  lendingsOf,
  note,
  outOn,
  putOnShelf,
  remind,
  studentAsBorrower,
  takeFromShelf,
  tell,
} from './shelf.ts'

const librarian = only(librarians)

/**
 * Taken from the role of the asker and not from the call, so a key or an id that a client sends
 * can be checked against it.
 */
const personsHere = ({ asker }: Context) => personsOf(asker.role?.alist?.addInfo)
const isOwn = (context: Context, lending: Lending) => isTheirs(personsHere(context), lending)

export const rules = [rule(Lendings, { read: [{ who: librarians }, { who: 'signedIn', if: isOwn }] })]

/**
 * The ids are the caller's choice and prove nothing: the read rule above still decides which of
 * these lendings arrive.
 */
export const publications: Publishers = {
  libBookRequest: signedIn((_, _school, ids) => [records(Lendings, { loanerInternalId: { $in: ids } })]),
}

function daysOf({ school }: Context): LibraryDays {
  // The usual days stand in only for a setting that is undefined. A 0 is kept, and then a book can
  // be held until today at the latest; 2.6 becomes 3 and -1 becomes 0.
  const { optSklLib1 = usualDays.return, optSklLib2 = usualDays.reserve } = school()
  const whole = (days: number) => Math.max(0, Math.round(days))
  return { return: whole(optSklLib1), reserve: whole(optSklLib2) }
}

const gone = 'Books are not lent to somebody who has left the school.'

/**
 * Hands the person back, so that it can wrap a lookup on its way to becoming a borrower.
 */
function stillHere<T extends Student | Teacher>(person: T) {
  if (!person.status) throw wrong(gone)
  return person
}

/**
 * For holds only, as pickupBy is set when a book is reserved. The last day still counts: a hold
 * until today is late tomorrow.
 */
const isLate = (hold: Lending) => dayOf(hold.pickupBy!) < today()
const isOver = (store: Records, hold: Lending) => isLate(hold) || isForLeaver(store, hold)

/** Frees the book of a hold that is over, or that the library ends. */
function release(store: Records, hold: Lending) {
  const why = isLate(hold) ? `was not collected by ${formatDay(hold.pickupBy)}, and` : 'was needed by the library, and'
  // A hold that ended just because its holder left the school is freed without a message; one that
  // ran out is reported in either case.
  if (isLate(hold) || !isForLeaver(store, hold)) tell(store, hold, `${why} is no longer reserved.`)
  putOnShelf(store, store.need(Books, hold.bookInternalId))
}

/** One of those for whom the asker may borrow, where the school lets everybody use its library. */
function ownBorrower(context: Context, key: string) {
  const person = personsHere(context).find(each => each.key === key)
  // A key outside the asker's own persons is refused before anything is said about the school's
  // settings.
  if (!person) throw new Refused()
  if (!finds(context, 'library')) throw wrong('Please ask for this book at the library.')
  const { store } = context
  return person.kind === 'Student'
    ? studentAsBorrower(stillHere(store.need(Students, person.id)))
    : employeeAsBorrower(stillHere(store.need(Employees, person.id)))
}

function chosenBorrower(
  context: Context,
  { personType, studentID, staffID }: { personType: string; studentID?: string; staffID?: string },
) {
  // A type without its number falls through to the error at the end, so a half-filled form lends
  // to nobody.
  if (personType === 'Student' && studentID) return studentAsBorrower(stillHere(studentNumbered(context, studentID)))
  if (personType === 'Staff' && staffID) return employeeAsBorrower(stillHere(employeeNumbered(context, staffID)))
  throw wrong('Please choose who takes the book.')
}

function dueOn(day: AnyDay) {
  // Compared with the earliest day that is today somewhere, so a desk whose date is behind the
  // server's can still enter its own today.
  if (dayOf(day) < todayAnywhere().earliest) throw wrong('The return date is in the past.')
  return dateOf(day)
}

function ownLending(context: Context, id: string, recType: Lending['recType']) {
  const lending = context.store.need(Lendings, id)
  // The type matters as much as the owner: without it, a borrower could cancel a loan as if it
  // were a hold, and the book would be back on the shelf while it is still at their home.
  if (lending.recType !== recType || !isOwn(context, lending)) throw new Refused()
  return lending
}

/**
 * Takes undefined too, since a hold looked up by its id may be gone by now.
 */
function holdAmong(lendings: (Lending | undefined)[]) {
  const hold = lendings.find(each => each?.recType === 'Reserved')
  if (!hold) throw wrong('This book is no longer reserved.')
  return hold
}

/** Books are there for everybody. */
const most = { Reserved: 5, Requested: 20 }

function assertFew(store: Records, { loanerInternalId, loanerName }: Borrower, recType: keyof typeof most) {
  // Asked before the new lending is added: with 4 holds a fifth is allowed, with 5 the next is
  // refused. Loans don't count towards either limit.
  if (store.count(Lendings, { loanerInternalId, recType }) >= most[recType])
    throw wrong(
      `${loanerName} has ${recType.toLowerCase()} ${most[recType]} books already. Please let one of them go first.`,
    )
}

export const methods: Handlers = {
  libgetretdays: signedIn(daysOf),

  libAssignUpd: librarian((context, issue) => {
    // The form names the school itself, so it has to match that of the asker.
    if (issue.schoolID !== context.school()._id) throw new Refused()
    const book = context.store.need(Books, issue.bookInternalId)
    takeFromShelf(context.store, book, {
      ...chosenBorrower(context, issue),
      recType: 'Allotted',
      returnDate: dueOn(issue.returnDate),
    })
  }),

  getLibBookReserveDetails: librarian(({ store }, _school, id) => holdAmong(lendingsOf(store, store.need(Books, id)))),

  allocateResLibBook: librarian(({ store }, _school, midnight, _now, { _id }) => {
    // The desk's midnight may fall on the evening before by this clock; its noon is on the same day.
    const day = dayAt(new Date(midnight.getTime() + 12 * 3_600_000))
    // Read again by its id, because the desk's copy may be old: a hold that was cancelled or lent
    // meanwhile is refused here.
    const hold = holdAmong([store.get(Lendings, _id)])
    if (isForLeaver(store, hold)) throw wrong(`${gone} "Return" puts this one back on the shelf.`)
    lendHeld(store, hold, dueOn(day))
  }),

  libBookOut: librarian(({ store }, _school, id) => {
    const book = store.need(Books, id)
    const requests = lendingsOf(store, book).filter(each => each.recType === 'Requested')
    return { out: outOn(store, book), waiting: requests.map(each => each.loanerName) }
  }),

  returnlibBook: librarian(({ store }, _school, id, _number, _now, from, meant) => {
    const book = store.need(Books, id)
    if (book.bookAvailable === 'Available') throw wrong('This book is in the library already.')
    const out = outOn(store, book)
    // The desk sends the id of the lending it saw. If another has taken its place, the return is
    // refused; without an id this check is skipped.
    if (from && from !== out?._id) throw wrong(`Meanwhile ${out?.loanerName ?? 'somebody else'} has this book.`)
    // A hold goes through release, so that its holder hears of it. For a loan, "slip" means that
    // it is being put right, and those who wait for the book are not told.
    if (out?.recType === 'Reserved') release(store, out)
    else putOnShelf(store, book, meant !== 'slip')
  }),

  reservelibBook: signedIn((context, _school, id, _number, _title, until, key) => {
    const borrower = ownBorrower(context, key)
    const { earliest, latest } = todayAnywhere()
    const { reserve } = daysOf(context)
    // With 3 days to reserve and the 10th as the latest today, the 13th passes and the 14th does
    // not.
    if (until < earliest || until > addDays(latest, reserve))
      throw wrong(`A book is held from today for at most ${counted(reserve, 'day')}.`)
    // Nothing is awaited between this count and the taking, so no other call can slip in between
    // them.
    assertFew(context.store, borrower, 'Reserved')
    takeFromShelf(context.store, context.store.need(Books, id), {
      ...borrower,
      recType: 'Reserved',
      pickupBy: dateOf(until),
    })
  }),

  requestlibBook: signedIn((context, _school, id, _number, _title, _at, key) => {
    const { store } = context
    const borrower = ownBorrower(context, key)
    const book = store.need(Books, id)
    assertActive(book)
    if (book.bookAvailable === 'Available') throw wrong('This book is available: it can be reserved now.')
    const { personType, loanerInternalId } = borrower
    // Finds a lending of whatever type, so neither the reader nor the holder of the book can queue
    // for it as well.
    const earlier = store.first(Lendings, { bookInternalId: book._id, personType, loanerInternalId })
    const did = { Allotted: 'borrowed', Reserved: 'reserved', Requested: 'requested' }
    if (earlier) throw wrong(`${borrower.loanerName} has ${did[earlier.recType]} this book already.`)
    assertFew(store, borrower, 'Requested')
    note(store, book, { ...borrower, recType: 'Requested' })
  }),

  removeLibBookReserve: signedIn((context, _school, id) => {
    const { bookInternalId } = ownLending(context, id, 'Reserved')
    putOnShelf(context.store, context.store.need(Books, bookInternalId))
  }),

  removeLibBookRequest: signedIn((context, _school, id) =>
    context.store.remove(Lendings, ownLending(context, id, 'Requested')._id),
  ),

  notifyDefaulterLibBookSkl: librarian(({ store }, schoolID) => {
    // A book that is due today is not overdue yet.
    const overdue = store.find(Lendings, { schoolID, recType: 'Allotted', returnDate: { $lt: dateOf(today()) } })
    if (!overdue.length) return 'No book is overdue.'
    // The filter does the sending: it keeps the loans for which remind reports success.
    const told = overdue.filter(loan =>
      remind(store, loan, `was due on ${formatDay(loan.returnDate)}. Please return it.`),
    )
    const untold = overdue.flatMap(loan => (told.includes(loan) ? [] : withId(loan.loanerName, loan.loanerId)))
    // Somebody with two overdue books is named once.
    const toCall = untold.length ? ` Nobody has a sign-in to be told for ${[...new Set(untold)].join(', ')}.` : ''
    return `${counted(overdue.length, 'book')} overdue, ${counted(told.length, 'reminder')} sent.${toCall}`
  }),

  cleanReserveLibBookSkl: librarian(({ store }, schoolID) => {
    // The list is complete before the first release, which changes the very lendings that were
    // searched.
    const over = store.find(Lendings, { schoolID, recType: 'Reserved' }).filter(hold => isOver(store, hold))
    for (const hold of over) release(store, hold)
    return `${counted(over.length, 'reservation')} released.`
  }),
}
