/*
 * Shows readers the books they and their children have, hold or have asked for, and lets them
 * reserve or request others from the catalogue. The first tab reads lendings from one cache, the
 * second reads books from another, each filled by its own subscription. Every action asks first
 * and then makes a call: giving something up needs a confirmation, while reserving and requesting
 * need a choice of the person it is for. That choice is made from the same persons as the first
 * tab.
 */
import { BellPlus, BookmarkPlus, LibraryBig, Trash2 } from 'lucide-preact'
import type { ComponentChildren } from 'preact'
import { addDays, formatDay, today } from '../../../contract/days.ts'
import { type Book, isInUse, isTheirs, type Lending, personsOf } from '../../../contract/library/books.ts'
import { ownLists } from '../../core/person/own.ts'
import { state } from '../../core/person/state.ts'
import { ldate } from '../../core/school/helpers.ts'
import { LibBooks, LibBooksTran } from '../../core/service/caches.ts'
import { call } from '../../core/service/connection.ts'
import { useSubscription } from '../../core/service/subscriptions.ts'
import { asking } from '../../core/work/actions.ts'
import { oops } from '../../core/work/notices.ts'
import { ActionButton } from '../../kit/ActionButton.tsx'
import { Card, Page } from '../../kit/Page.tsx'
import { Arrived } from '../../kit/states.tsx'
import { type Column, Table, TwoLines } from '../../kit/Table.tsx'
import { Tabs } from '../../kit/Tabs.tsx'
import { Catalogue } from './Catalogue.tsx'
import { useLibraryDays } from './desk.ts'

/**
 * A function and not a constant, so that the lists are read at each use and not once when the
 * module loads.
 */
const persons = () => personsOf(ownLists())

/** The library as everybody has it: one's own books and one's children's, and the catalogue. */
export default function LibBookListAll() {
  return (
    <Page title="Library" icon={LibraryBig}>
      <Tabs
        // News of a book that can be reserved name it.
        first={state.record && 'Library'}
        tabs={[
          ['Reserved/Requested', () => <OwnBooks />],
          ['Library', () => <Shelves />],
        ]}
      />
    </Page>
  )
}

/**
 * These columns start the table of each section; a section's `more` is added after them.
 */
const named: Column<Lending>[] = [
  ['Book Id', each => each.bookId],
  ['Book Title', each => each.bookTitle],
  ['Name', each => each.loanerName],
]

/**
 * One entry for each state of a lending, in the order of the cards. `recType` both selects the
 * rows and serves as the card's key, so it must not occur twice. Books that are lent have no
 * action here, as they go back at the desk.
 */
const sections: { recType: Lending['recType']; title: string; note: string; more: Column<Lending>[] }[] = [
  {
    recType: 'Allotted',
    title: 'Books with you',
    note: 'Make sure you return the book by due date.',
    more: [['Return Date', loan => <span class="whitespace-nowrap">{formatDay(loan.returnDate)}</span>]],
  },
  {
    recType: 'Reserved',
    title: 'Books reserved for you',
    note: 'Make sure you collect the book by due date from library.',
    more: [
      [<TwoLines of={['Pickup', 'by Dt']} />, hold => formatDay(hold.pickupBy)],
      ['Action', hold => <Unreserve of={hold} />],
    ],
  },
  {
    recType: 'Requested',
    title: 'Books requested by you',
    note: 'You will be notified when the book becomes available.',
    more: [
      [<TwoLines of={['Requested', 'Date']} />, request => ldate(request.creationDate)],
      ['Action', request => <Withdraw of={request} />],
    ],
  },
]

function OwnBooks() {
  const own = persons()
  const ids = own.map(person => person.id)
  const asked = useSubscription('libBookRequest', state.school, ids)
  return (
    <Arrived of={asked}>
      {sections.map(({ recType, title, note, more }) => {
        // The query narrows the cache by internal id, and `isTheirs` then checks each lending
        // against the persons themselves, so a matching id alone isn't enough. The cache may also
        // hold lendings that other subscriptions brought.
        const rows = LibBooksTran.find({ recType, loanerInternalId: { $in: ids } }).filter(each => isTheirs(own, each))
        return (
          <Card key={recType} title={title}>
            {rows.length > 0 && <p class="-mt-2 mb-2 text-base-content/70 text-sm">{note}</p>}
            <Table columns={[...named, ...more]} rows={rows} keyOf={row => row._id} empty="No records." cards />
          </Card>
        )
      })}
    </Arrived>
  )
}

/**
 * What the two ways of giving something up have in common. It is spread first, so a button can
 * still override a part of it.
 */
const bin = { icon: Trash2, bare: true, class: 'text-error', failed: oops }

/**
 * Unlike a withdrawn request, this call also names the book by its internal id, besides the
 * reservation and the person.
 */
const Unreserve = ({ of }: { of: Lending }) => (
  <ActionButton
    {...bin}
    label="Unreserve"
    ask={asking.toDelete(
      <>
        You are unreserving the book <b>{of.bookTitle}</b> blocked for you!
      </>,
      'Yes, unreserve it!',
    )}
    run={() => call('removeLibBookReserve', state.school!, of._id, of.loanerInternalId, of.bookInternalId)}
    done={['Hi...', 'Book has been unreserved!']}
  />
)

const Withdraw = ({ of }: { of: Lending }) => (
  <ActionButton
    {...bin}
    label="Cancel the request"
    ask={asking.toDelete(
      <>
        You are cancelling the request for book <b>{of.bookTitle}</b>!
      </>,
      'Yes, do it!',
    )}
    run={() => call('removeLibBookRequest', state.school!, of._id, of.loanerInternalId)}
    done={['Hi...', 'Removed request for book!']}
  />
)

/**
 * A book in use gets one of two buttons: 'Available' leads to a reservation, and any other value
 * to a request. A retired book gets none.
 */
function Shelves() {
  const books = useSubscription('libBookListAll', state.school)
  const { reserve } = useLibraryDays()
  // If the record in `state` is a book, the search starts with its book id. The book may reach the
  // cache only after the first render; the key then changes from undefined to its id and remounts
  // the catalogue, without which the new `start` would not get into its search text.
  const told = LibBooks.findOne(state.record)
  return (
    <Catalogue
      key={told?._id}
      books={books}
      start={told?.bookId}
      actions={book =>
        isInUse(book) &&
        (book.bookAvailable === 'Available' ? <Reserve book={book} days={reserve} /> : <Request book={book} />)
      }
    />
  )
}

/** Resolves to the key of the chosen person. */
function forWhom(title: string, { bookTitle, bookId }: Book, more: ComponentChildren) {
  const text = (
    <>
      <b>{bookTitle}</b> with book id <b>{bookId}</b> {more}
    </>
  )
  // The value is the person's `key`, not the `id` that the lendings are looked up by, and the
  // calls for reserving and requesting pass it on unchanged.
  const choices = persons().map(({ key, name }) => ({ value: key, label: name }))
  return asking.radio(title, choices, { text, missing: 'You need to select!' })()
}

/**
 * With `as const` the look stays the literal 'ghost' and doesn't widen to string when it is spread
 * into a button.
 */
const wish = { look: 'ghost', class: 'px-2 text-primary', failed: oops } as const

/**
 * `days` comes from the school's setting: with 3 days, a book reserved on the 10th is held until
 * the end of the 13th.
 */
function Reserve({ book, days }: { book: Book; days: number }) {
  async function terms() {
    const until = addDays(today(), days)
    const key = await forWhom(
      'Block the book',
      book,
      <>
        will be reserved for you till end of date <b class="whitespace-nowrap">{until}</b>. Collect by then from
        Library. It will be released for others if it is not collected by the date. <br />
        Select the person for blocking the book.
      </>,
    )
    // The date goes to `run` together with the key, so the call reserves until the very day that
    // was shown, even if midnight passes while the question is open. Without a chosen person there
    // are no terms.
    return key ? { until, key } : undefined
  }
  return (
    <ActionButton
      {...wish}
      label="Reserve"
      icon={BookmarkPlus}
      ask={terms}
      run={({ until, key }) => call('reservelibBook', state.school!, book._id, book.bookId, book.bookTitle, until, key)}
      done={['Success', 'Reserved the book Collect it by due date. Check Reserved Tab for books you have reserved!']}
    />
  )
}

/**
 * Here `ask` gives the bare key, as there is no date to agree on. The button is disabled for a
 * book that has no availability recorded, which also ends up here because it isn't 'Available'.
 */
const Request = ({ book }: { book: Book }) => (
  <ActionButton
    {...wish}
    label="Request"
    icon={BellPlus}
    disabled={!book.bookAvailable}
    ask={() =>
      forWhom(
        'Request for the book',
        book,
        <>
          is in circulation. However you can place request for it so that you can be notified when it is available.{' '}
          <br />
          Select the person requesting.
        </>,
      )
    }
    run={key => call('requestlibBook', state.school!, book._id, book.bookId, book.bookTitle, new Date(), key)}
    done={['Success', 'Request placed for the book. You will be notified when book is available!']}
  />
)
