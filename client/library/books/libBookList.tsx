/*
 * Gives the librarian the catalogue with the desk's actions on each book: lending, taking back,
 * and for admins also editing and deleting. The subscription keeps the cached books current, and
 * the catalogue reads from that cache. Taking a book back first asks the service who has it and
 * who waits for it, and what the librarian then confirms goes along with the return.
 */
import { BookDown, LibraryBig, Pencil, Trash2 } from 'lucide-preact'
import { addDays, today } from '../../../contract/days.ts'
import { type Book, editedFields, idlibMainSchema } from '../../../contract/library/books.ts'
import { allowed } from '../../core/person/session.ts'
import { state } from '../../core/person/state.ts'
import { LibBooks } from '../../core/service/caches.ts'
import { call } from '../../core/service/connection.ts'
import { useSubscription } from '../../core/service/subscriptions.ts'
import { asking } from '../../core/work/actions.ts'
import { oops, toast } from '../../core/work/notices.ts'
import { ActionButton } from '../../kit/ActionButton.tsx'
import { FormButton } from '../../kit/form/FormDialog.tsx'
import { Page } from '../../kit/Page.tsx'
import { RefreshLists } from '../RefreshLists.tsx'
import { Assign } from './Assign.tsx'
import { Catalogue } from './Catalogue.tsx'
import { useLibraryDays } from './desk.ts'

/** The librarian's desk. */
export default function LibBookList() {
  const books = useSubscription('libBookList', state.school)
  // The due date is worked out on each render, so it moves once the school's own number of days
  // replaces the usual one.
  const due = addDays(today(), useLibraryDays().return)
  return (
    <Page title="Library" icon={LibraryBig} wide actions={<RefreshLists label="Refresh Data" />}>
      <Catalogue
        books={books}
        atDesk
        actions={book => (
          <>
            {allowed(['admin']) && <Corrections book={book} />}
            <Assign book={book} due={due} />
            <Return book={book} />
          </>
        )}
      />
    </Page>
  )
}

/**
 * The two corrections take different ways: an edit goes through the cached collection's `update`,
 * with the changed fields, while a deletion is a call of its own. The question warns if the book
 * is in circulation, since the record of who has it is lost as well.
 */
const Corrections = ({ book }: { book: Book }) => (
  <div class="flex w-full justify-end">
    <FormButton
      label="Edit"
      icon={Pencil}
      look="ghost"
      class="px-2"
      title="Book Details Update"
      wide
      stays
      schema={idlibMainSchema}
      fields={editedFields}
      record={book}
      save={change => LibBooks.update(book._id, change)}
    >
      <b>Book Id: {book.bookId}</b>
    </FormButton>
    <ActionButton
      label="Delete"
      icon={Trash2}
      look="ghost"
      class="px-2 text-error"
      ask={asking.toDelete(
        <>
          You are deleting the book <b>{book.bookTitle}</b> from library records!
          {book.bookAvailable === 'InCirculation' && ' It is lent, and who has it will be forgotten too.'}
        </>,
      )}
      run={() => call('delLibBook', state.school!, book._id)}
      done={['Hi...', 'Deleted the book!']}
      failed={oops}
    />
  </div>
)

/** A title has several copies, and the slip of taking back another one shows by who has it. */
function Return({ book: { _id, bookId, bookTitle, bookAvailable } }: { book: Book }) {
  // Asked in place of `check` when the book is already available. It resolves to undefined, so
  // there is no lending and no choice for `run` to work with.
  const objection = async () => void toast.error('Wrong key pressed')
  async function check() {
    // Asked at the moment of the press, because the card doesn't say who has the book or who waits
    // for it. Without an `out` the question names nobody, and `from` is undefined below.
    const { out, waiting } = await call('libBookOut', state.school!, _id)
    const from = out && (out.recType === 'Reserved' ? 'reserved for' : 'lent to')
    const text = (
      <>
        Returning Book {bookTitle} with book id {bookId}. Please make sure Book Id is correct
        {out && (
          <b class="block">
            It is {from} {out.loanerName} ({out.loanerId}).
          </b>
        )}
        {out?.recType === 'Reserved' && ' This ends the reservation.'}
      </>
    )
    const [confirm, title, waiters] = ['Return it!', 'Check and Confirm?', waiting.join(', ')]
    const news = `${waiters} asked for it, and will be told.`
    const words = {
      change: `It is back. ${news}`,
      slip: 'It isn’t back, and is lent anew now: to somebody else, or for longer. Nobody is told.',
    }
    // Only a lent book that others wait for needs the choice between a real return and a slip,
    // since just then a return sends out news. With a reservation, or with nobody waiting, a plain
    // confirmation will do, which still mentions any waiters.
    const question =
      waiters && out?.recType === 'Allotted'
        ? asking.meant(title, words, { text, confirm, value: 'change' })
        : asking.sure(waiters ? [text, ` ${news}`] : text, confirm, title)
    const answer = await question()
    // The plain question answers true, which says nothing of a choice, so `meant` stays undefined;
    // the other one gives 'change' or 'slip', which is passed on. `from` is the id of the lending
    // that the librarian was shown, so the return is tied to that one. A falsy answer is handed
    // back as it is, and not wrapped in an object.
    return answer && { from: out?._id, meant: answer === true ? undefined : answer }
  }
  return (
    <ActionButton
      label="Return"
      icon={BookDown}
      look="ghost"
      class="px-2"
      ask={bookAvailable === 'Available' ? objection : check}
      run={({ from, meant }) => call('returnlibBook', state.school!, _id, bookId, new Date(), from, meant)}
      done={['Success', 'Updated Records!']}
      failed={oops}
    />
  )
}
