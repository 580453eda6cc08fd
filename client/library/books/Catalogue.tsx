/*
 * Searches the library's books and draws a card for each hit, with the buttons its caller supplies
 * and an Info dialog. The typed text sits in a signal that drives the index search; each hit is
 * then exchanged for the cached book of the same id, so a card follows later changes to that book.
 * Cards and dialog share one wording of availability, and `atDesk` decides in both how much of the
 * book is told.
 */
import { useSignal } from '@preact/signals'
import { Info } from 'lucide-preact'
import type { ComponentChildren } from 'preact'
import { useEffect } from 'preact/hooks'
import { formatDay } from '../../../contract/days.ts'
import { type Book, isInUse } from '../../../contract/library/books.ts'
import { withId } from '../../../contract/words.ts'
import { LibBooks } from '../../core/service/caches.ts'
import type { Subscribed } from '../../core/service/subscriptions.ts'
import { useSearch } from '../../core/work/search.ts'
import { Cards, RecordCard } from '../../kit/Cards.tsx'
import { Details } from '../../kit/Details.tsx'
import { DialogButton } from '../../kit/DialogButton.tsx'
import { Dot } from '../../kit/Dot.tsx'
import { SearchBox } from '../../kit/SearchBox.tsx'

interface Props {
  /** What keeps the books up to date. */
  books: Subscribed
  /** The desk sees more of a book than its readers do. */
  atDesk?: boolean
  actions: (book: Book) => ComponentChildren
  /** What it shows to begin with, and otherwise all. */
  start?: string
}

/** The book search. The service finds the books; each shows as it is now. */
export function Catalogue({ books, atDesk, actions, start = '' }: Props) {
  // The signal takes `start` on the first render only. A caller that wants another start later has
  // to remount the component, for instance by a new key.
  const text = useSignal(start)
  const found = useSearch('LibBooksIndex', text.value)
  // A hit that isn't in the cache stands in for its book while the subscription isn't ready, and
  // is dropped afterwards, because a filled cache without it means that the book is gone. With 5
  // hits of which 4 are cached, there are 5 rows before `ready` and 4 after it.
  const rows = found.rows.flatMap(hit => LibBooks.findOne(hit._id) ?? (books.ready ? [] : hit))
  const someAreGone = rows.length < found.rows.length
  // A dropped hit shows that the search result is out of date, so it is asked for again. The
  // effect hangs on the boolean and not on the rows: as long as that stays true, further renders
  // start no new search.
  useEffect(() => {
    if (someAreGone) found.again()
  }, [someAreGone])
  return (
    <>
      <SearchBox found={found} placeholder="Search Books here" start={start} onSearch={next => (text.value = next)} />
      <Cards of={{ ...found, rows }} asked={[found, books]} empty="No results found">
        {book => (
          <BookCard of={book} atDesk={atDesk}>
            {actions(book)}
            <DialogButton label="Info" icon={Info} look="ghost" class="px-2" title="Book Details" light>
              {() => <BookDetails of={book} atDesk={atDesk} />}
            </DialogButton>
          </BookCard>
        )}
      </Cards>
    </>
  )
}

/**
 * The colour is also put into words for the dot's name: 'Available' switched off gives a red dot
 * named 'Not available'.
 */
const Light = ({ on, name, children }: { on: boolean; name: string; children: ComponentChildren }) => (
  <Dot colour={on ? 'green' : 'red'} name={on ? name : `Not ${name.toLowerCase()}`}>
    <span>{children}</span>
  </Dot>
)

/** The desk has the status beside it, and needs to know where a retired book is too. */
const availabilityOf = (book: Book, atDesk: boolean | undefined) =>
  atDesk || isInUse(book) ? (book.bookAvailable ?? 'Available') : 'No longer lent'

function BookCard({ of: book, atDesk, children }: { of: Book; atDesk?: boolean; children: ComponentChildren }) {
  const { bookTitle = '', bookAuthor, bookId, bookISBNCode, bookPublisher, bookPublishYear, bookLanguage } = book
  const availability = availabilityOf(book, atDesk)
  // For a reader, a retired book has the availability 'No longer lent', which matches neither
  // value, so the card gives no date, and `isInUse` alone keeps the light red. At the desk the
  // same book keeps its real availability, and so its date if it is still out.
  const isAway = availability === 'InCirculation' || availability === 'Reserved'
  return (
    <RecordCard
      title={bookLanguage && !atDesk ? `${bookTitle} (${bookLanguage})` : bookTitle}
      name={withId(bookTitle, bookId)}
      actions={children}
    >
      {bookAuthor && <i>by {bookAuthor}</i>}
      <div class="text-base-content/70">
        <p>
          Id: <b class="mr-2 text-base-content">{bookId}</b> {bookISBNCode && `ISBN: ${bookISBNCode}`}
        </p>
        {bookPublisher && <p>Publisher: {[bookPublisher, bookPublishYear].filter(Boolean).join(', ')}</p>}
        {atDesk && bookLanguage && <p>Language: {bookLanguage}</p>}
      </div>
      <Light on={isInUse(book) && !isAway} name="Available">
        Availability: {availability}
        {isAway && <span class="block">Available by: {formatDay(book.earliestDtAvailable)}</span>}
      </Light>
      {atDesk && (
        <Light on={isInUse(book)} name="Active">
          Status: {book.bookStatus ?? 'Active'}
        </Light>
      )}
    </RecordCard>
  )
}

export const Heading = ({ of }: { of: Pick<Book, 'bookTitle' | 'bookAuthor'> }) => (
  <p class="mb-3">
    <b class="block">{of.bookTitle}</b>
    {of.bookAuthor && <i>by {of.bookAuthor}</i>}
  </p>
)

/**
 * The year depends on the publisher, as on the card: without a publisher it isn't given. For a
 * reader the desk's entries turn into a falsy value instead of a pair, so `Details` must accept
 * such gaps in its list.
 */
const BookDetails = ({ of, atDesk }: { of: Book; atDesk?: boolean }) => (
  <>
    <Heading of={of} />
    <Details
      sparse
      of={[
        ['Book Id:', of.bookId],
        ['ISBN Code:', of.bookISBNCode],
        ['Publisher:', of.bookPublisher],
        ['Year:', of.bookPublisher && of.bookPublishYear],
        ['Language:', of.bookLanguage],
        ['Synopsis:', of.bookDescription],
        atDesk && ['Purchase Date:', of.bookPurchaseDate],
        atDesk && ['Price:', of.bookPurchasePrice],
        ['Availability:', availabilityOf(of, atDesk)],
        atDesk && ['Status:', of.bookStatus ?? 'Active'],
      ]}
    />
  </>
)
