import { daysBetween, today } from '../../contract/days.ts'
import { Books, Lendings, librarians } from '../../contract/library/books.ts'
import { type Handlers, only } from '../core/access.ts'
import { catalogueOf } from './catalogue.ts'

const librarian = only(librarians)

export const methods: Handlers = {
  getlibBookListExcel: librarian(catalogueOf),

  getlibBookListAgeRep: librarian(({ store }, schoolID) => {
    const now = today()
    return store
      .find(Lendings, { schoolID, recType: 'Allotted' }, { sort: { returnDate: 1 } })
      .map(loan => ({ ...loan, aging: daysBetween(loan.returnDate ?? now, now) }))
  }),

  getlibBookReqRep: librarian(({ store }, schoolID, recType) =>
    store.find(Lendings, { schoolID, recType }, { sort: { creationDate: -1 } }).map(each => {
      const { bookPublisher, bookPublishYear, bookISBNCode } = store.need(Books, each.bookInternalId)
      return { ...each, bookPublisher, bookPublishYear, bookISBNCode }
    }),
  ),
}
