/*
 * Holds the shared pieces of the pages on student notes: the list, its rows, the page frame and
 * the attached files. Notes subscribes for the student in context and hands each note to its
 * `children` function, so a page decides how a row looks and what it opens. TeamPage puts the
 * student's header above such content. Both read the student from shared state and the records
 * from the caches.
 */
import { ChevronRight } from 'lucide-preact'
import type { ComponentChildren } from 'preact'
import type { StudentAwardNote, StudentReviewNote } from '../../../contract/diary/studentNotes.ts'
import type { StoredFile } from '../../../contract/fields.ts'
import { studentCalled } from '../../../contract/people/names.ts'
import { acting } from '../../core/person/acting.ts'
import { state } from '../../core/person/state.ts'
import { Student, StudentOther } from '../../core/service/caches.ts'
import { useSubscription } from '../../core/service/subscriptions.ts'
import { _ } from '../../core/texts/index.ts'
import { StoredFiles } from '../../kit/files/StoredFiles.tsx'
import { Missing } from '../../kit/states.tsx'
import { TopStdHeader } from '../../people/index.ts'

/** The look of a row that opens a record. */
export const row = 'card-box flex w-full cursor-pointer items-center justify-between gap-2 text-left hover:text-primary'

/**
 * The inside of a row, without the clickable element. The caller supplies that, typically with the
 * `row` classes, whose flex layout places the text and the arrow.
 */
export const RowContent = ({ title, children }: { title: string | undefined; children: ComponentChildren }) => (
  <>
    <span class="grid grow">
      <b class="font-medium">{title}</b>
      <span class="text-base-content/70 text-sm">{children}</span>
    </span>
    <ChevronRight size={18} class="shrink-0" />
  </>
)

/**
 * A union told apart by `msgType`; check that field before using one that only awards or only
 * reviews have.
 */
export type Note = StudentAwardNote | StudentReviewNote

/** The notes of the student in context, the newest first. */
export function Notes({ of: msgType, children }: { of: Note['msgType']; children: (note: Note) => ComponentChildren }) {
  // The acting role is part of the request, so a change of role asks anew. Without a role an empty
  // string is sent.
  const asked = useSubscription('studentother', state.student, msgType, acting.value ?? '')
  // Filters by student and kind again, because the cache is shared with other subscriptions.
  const notes = StudentOther.find({ studentID: state.student, msgType }, { sort: { creationDate: -1 } })
  // Comes after the hook, which has to run on every render. Missing is given the subscription so
  // that it can go by its state.
  if (!notes.length) return <Missing of={asked} />
  return (
    <ul class="grid gap-2">
      {notes.map(note => (
        <li key={note._id}>{children(note)}</li>
      ))}
    </ul>
  )
}

/** The frame of a page that only the school sees. */
export function TeamPage({ title, children }: { title: string; children: ComponentChildren }) {
  // Only fills the cache; the result is not needed, because the student is read on the next line.
  useSubscription('studentone', state.student)
  // May be undefined at first. The header is drawn regardless, with a name made from an empty
  // object and no points, so the content below doesn't wait for it.
  const student = Student.findOne(state.student)
  return (
    <section class="mx-auto w-full max-w-3xl">
      <TopStdHeader sname={studentCalled(student ?? {})} points={student?.points} title={title} />
      <div class="grid grid-cols-1 gap-4 p-3">{children}</div>
    </section>
  )
}

/**
 * Gives nothing for a missing or empty list, so the caption never stands alone.
 */
export const AttachedFiles = ({ of }: { of: StoredFile[] | undefined }) =>
  of?.length ? (
    <div>
      <p class="text-base-content/70 text-sm">{_('stdShowreview_4', 'Attached Files:')}</p>
      <StoredFiles files={of} />
    </div>
  ) : null
