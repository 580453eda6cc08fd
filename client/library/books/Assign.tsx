/*
 * Draws the button that issues a library book and, depending on the book's state, the dialog that
 * follows. A press either ends in an error notice, opens a form for an available book, or first
 * fetches the reservation and then asks to confirm it. One signal holds which dialog is open, and
 * closing either of them clears it. Both dialogs start from the same due day but save through
 * different calls to the service.
 */
import { useSignal } from '@preact/signals'
import { BookUp } from 'lucide-preact'
import { useMemo } from 'preact/hooks'
import { type Day, dateOf, formatDay, isDay, momentOn, oddDay } from '../../../contract/days.ts'
import { type Book, idlibAssignSchema, isInUse, type Lending } from '../../../contract/library/books.ts'
import { useDay } from '../../core/device/clock.ts'
import { state } from '../../core/person/state.ts'
import { account, call } from '../../core/service/connection.ts'
import { oops, toast } from '../../core/work/notices.ts'
import { useTask } from '../../core/work/tasks.ts'
import { ActionButton, FaceButton } from '../../kit/ActionButton.tsx'
import { Details } from '../../kit/Details.tsx'
import { Dialog } from '../../kit/Dialog.tsx'
import { CloseButton } from '../../kit/DialogButton.tsx'
import { FormDialog } from '../../kit/form/FormDialog.tsx'
import { QuestionInput } from '../../kit/Notices.tsx'
import { Heading } from './Catalogue.tsx'

/** Issues a book: one from the shelf to anybody, a reserved one to the person for whom it is held. */
export function Assign({ book, due }: { book: Book; due: Day }) {
  // The value picks the dialog and also feeds it: a Lending is the very reservation that IssueHeld
  // confirms.
  const shown = useSignal<'form' | Lending | undefined>(undefined)
  const close = () => (shown.value = undefined)
  const begin = useTask(async () => {
    // Circulation is tested first so that it gets its own message before the general one. In the
    // last branch the failed call is turned into undefined, so after its notice no dialog opens.
    if (book.bookAvailable === 'InCirculation') toast.error('Cannot Assign as it is in circulation')
    else if (!isInUse(book)) toast.error('Not available for assignment')
    else if (book.bookAvailable === 'Available') shown.value = 'form'
    else if (book.bookAvailable === 'Reserved')
      shown.value = await call('getLibBookReserveDetails', state.school!, book._id).catch(
        () => void toast.error('Could not get record of Book reservation'),
      )
  })
  return (
    <>
      <FaceButton
        label="Assign"
        icon={BookUp}
        look="ghost"
        class="px-2 text-primary"
        busy={begin.busy}
        onClick={begin}
      />
      {shown.value === 'form' ? (
        <Issue book={book} due={due} onClose={close} />
      ) : (
        shown.value && <IssueHeld hold={shown.value} due={due} onClose={close} />
      )}
    </>
  )
}

interface Issuing {
  due: Day
  onClose: () => void
}

function Issue({ book: { _id, bookId, bookTitle }, due, onClose }: Issuing & { book: Book }) {
  // Stays the same object while `due` does, so drawing again doesn't hand the form new starting
  // values.
  const start = useMemo(() => ({ returnDate: dateOf(due) }), [due])
  // The stamp adds what the person isn't asked for, and being a function it takes the time when it
  // is called, not when the form is drawn. One of the two ids is enough to pass; with neither, the
  // message goes to the field that fits the person type, so "Student" puts it at `studentID` and
  // anything else at `staffID`.
  return (
    <FormDialog
      title="Assign Book"
      schema={idlibAssignSchema}
      start={start}
      stamp={() => ({
        schoolID: state.school,
        creationId: account.value,
        creationDate: new Date(),
        bookInternalId: _id,
        bookId,
        bookTitle,
      })}
      refuse={({ personType, studentID, staffID }) =>
        studentID || staffID
          ? undefined
          : { [personType === 'Student' ? 'studentID' : 'staffID']: 'Please choose who takes the book.' }
      }
      save={issue => call('libAssignUpd', issue)}
      submit="Update"
      done="Allotted. "
      onClose={onClose}
    >
      <p>
        Assigning Book <b>{bookTitle}</b> having Id:<b>{bookId}</b>
      </p>
    </FormDialog>
  )
}

function IssueHeld({ hold, due, onClose }: Issuing & { hold: Lending }) {
  const day = useDay(() => due)
  // Built anew on each draw, so the refusal follows the date field: it is a text until the field
  // holds a valid day, then false. The moment of issue is taken when `run` is called, and the
  // reservation goes along whole.
  const actions = (
    <>
      <CloseButton />
      <ActionButton
        label="Issue the book"
        refused={!isDay(day.value) && 'You need to select a date :)'}
        run={() => call('allocateResLibBook', state.school!, momentOn(day.value), new Date(), hold)}
        done={['Hi...', 'Allocated the book!']}
        failed={oops}
        after={onClose}
      />
    </>
  )
  // Everything shown comes from the reservation, as this dialog isn't given the book itself. The
  // date field writes to the same signal that the button above reads.
  return (
    <Dialog title="Confirm Reserved Book and Allocate" onClose={onClose} actions={actions}>
      <Heading of={hold} />
      <div class="grid gap-3">
        <Details
          of={[
            ['Book Id:', hold.bookId],
            ['Reserved by:', `${hold.loanerName} - ${hold.loanerId} (${hold.personType})`],
            ['To be picked by:', formatDay(hold.pickupBy)],
          ]}
        />
        <p>Confirm details and click to issue the book.</p>
        <QuestionInput
          autofocus={false}
          label="Return by:"
          type="date"
          oddIn={oddDay}
          value={day.value}
          onValue={value => (day.value = value)}
        />
      </div>
    </Dialog>
  )
}
