import { Books, Lendings } from '../../contract/library/kinds.ts'
import type { PersonKind } from '../../contract/people/person.ts'
import type { Records } from '../core/records/records.ts'
import { putOnShelf } from './shelf.ts'

/** Only its borrower gives up a hold or a request, so they go with a deleted one. A loan stays until the book is back. */
export function giveUpHolds(store: Records, personType: PersonKind, loanerInternalId: string) {
  for (const { _id, recType, bookInternalId } of store.find(Lendings, { personType, loanerInternalId }))
    if (recType === 'Reserved') putOnShelf(store, store.need(Books, bookInternalId))
    else if (recType === 'Requested') store.remove(Lendings, _id)
}
