import { Books, Lendings } from '../../contract/library/books.ts'
import { Employees, Students } from '../../contract/people/kinds.ts'
import type { PersonKind } from '../../contract/people/person.ts'
import type { Context } from '../core/rights/access.ts'
import { rule } from '../core/rights/rules.ts'
import { putOnShelf } from './shelf.ts'

/** Only its borrower gives up a hold or a request, so they go with a deleted one. A loan stays until the book is back. */
const follow =
  (personType: PersonKind) =>
  ({ everything }: Context, person: unknown, before: { _id: string } | undefined) => {
    if (person) return
    for (const { _id, recType, bookInternalId } of everything.find(Lendings, {
      personType,
      loanerInternalId: before!._id,
    }))
      if (recType === 'Reserved') putOnShelf(everything, everything.need(Books, bookInternalId))
      else if (recType === 'Requested') everything.remove(Lendings, _id)
  }

export const rules = [rule(Students, { follow: follow('Student') }), rule(Employees, { follow: follow('Staff') })]
