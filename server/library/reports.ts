/*
 * Answers the library's reports to whoever `librarian` lets through: the catalogue, the loans with
 * their aging, and the lendings of one kind. The last two pass each lending through `current`,
 * which lays today's facts about the borrower over those noted when the book went out.
 */
import { daysBetween, today } from '../../contract/days.ts'
import type { Lending, ReportedLending } from '../../contract/library/books.ts'
import { Books, Lendings } from '../../contract/library/kinds.ts'
import { Students } from '../../contract/people/kinds.ts'
import type { Records } from '../core/records/records.ts'
import type { Handlers } from '../core/rights/access.ts'
import { catalogueOf, librarian } from './catalogue.ts'
import { isForLeaver, studentAsBorrower } from './shelf.ts'

/** Whoever goes after a book needs the class that the student is in today; of one who has left, that of the loan. */
function current(store: Records, lending: Lending): ReportedLending {
  const hasLeft = isForLeaver(store, lending)
  // Staff have no class to look up. For them and for leavers the spread of `false` adds nothing,
  // so what the lending noted stands.
  const isInClass = !hasLeft && lending.personType === 'Student'
  return { ...lending, hasLeft, ...(isInClass && studentAsBorrower(store.need(Students, lending.loanerInternalId))) }
}

export const methods: Handlers = {
  getlibBookListExcel: librarian(catalogueOf),

  getlibBookListAgeRep: librarian(({ store }, schoolID) => {
    // One day for the whole list. A loan without a return date is measured from `now` to `now`, so
    // its aging is 0.
    const now = today()
    return store
      .find(Lendings, { schoolID, recType: 'Allotted' }, { sort: { returnDate: 1 } })
      .map(loan => ({ ...current(store, loan), aging: daysBetween(loan.returnDate ?? now, now) }))
  }),

  getlibBookReqRep: librarian(({ store }, schoolID, recType) =>
    store.find(Lendings, { schoolID, recType }, { sort: { creationDate: -1 } }).map(each => {
      // `note` copies only title and author into a lending; the rest comes from the book.
      // `discard` removes a book's lendings along with it.
      const { bookPublisher, bookPublishYear, bookISBNCode } = store.need(Books, each.bookInternalId)
      return { ...current(store, each), bookPublisher, bookPublishYear, bookISBNCode }
    }),
  ),
}
