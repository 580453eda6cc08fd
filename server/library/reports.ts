import { daysBetween, today } from '../../contract/days.ts'
import type { Lending } from '../../contract/library/books.ts'
import { Books, Lendings } from '../../contract/library/kinds.ts'
import { librarians } from '../../contract/library/roles.ts'
import { Students } from '../../contract/people/kinds.ts'
import type { Records } from '../core/records/records.ts'
import { type Handlers, only } from '../core/rights/access.ts'
import { catalogueOf } from './catalogue.ts'
import { studentAsBorrower } from './shelf.ts'

const librarian = only(librarians)

/** Whoever goes after a book needs the class that the student is in today; of one who has left, that of the loan. */
function current(store: Records, lending: Lending): Lending {
  const student = lending.personType === 'Student' ? store.get(Students, lending.loanerInternalId) : undefined
  return { ...lending, ...(student?.status && studentAsBorrower(student)) }
}

export const methods: Handlers = {
  getlibBookListExcel: librarian(catalogueOf),

  getlibBookListAgeRep: librarian(({ store }, schoolID) => {
    const now = today()
    return store
      .find(Lendings, { schoolID, recType: 'Allotted' }, { sort: { returnDate: 1 } })
      .map(loan => ({ ...current(store, loan), aging: daysBetween(loan.returnDate ?? now, now) }))
  }),

  getlibBookReqRep: librarian(({ store }, schoolID, recType) =>
    store.find(Lendings, { schoolID, recType }, { sort: { creationDate: -1 } }).map(each => {
      const { bookPublisher, bookPublishYear, bookISBNCode } = store.need(Books, each.bookInternalId)
      return { ...current(store, each), bookPublisher, bookPublishYear, bookISBNCode }
    }),
  ),
}
