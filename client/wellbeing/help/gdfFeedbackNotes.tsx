/*
 * Shows the notes and actions kept about one person, and that person's own check-in history, on
 * three tabs. The subscription brings the entries into `HappyHelp`; the page reads them from
 * there, and its forms insert, update and remove through the same store. `Entry` lays out both
 * kinds, while `Note` and `Action` decide what the signed-in account may edit. The history takes
 * another path, as a single answer from the service.
 */
import { Pencil, Plus, Trash2 } from 'lucide-preact'
import type { ComponentChildren } from 'preact'
import { type Day, dateOf, formatDay } from '../../../contract/days.ts'
import {
  ActionForm,
  type HelpAction,
  type HelpNote,
  type HelpSubject,
  NoteForm,
} from '../../../contract/wellbeing/help.ts'
import type { HistoryRow } from '../../../contract/wellbeing/reports.ts'
import { state } from '../../core/person/state.ts'
import { ldate } from '../../core/school/helpers.ts'
import { useAnswer } from '../../core/service/answers.ts'
import { HappyHelp } from '../../core/service/caches.ts'
import { account } from '../../core/service/connection.ts'
import { useSubscription } from '../../core/service/subscriptions.ts'
import { toast } from '../../core/work/notices.ts'
import { DeleteButton, FaceButton } from '../../kit/ActionButton.tsx'
import { FormButton } from '../../kit/form/FormDialog.tsx'
import { Html } from '../../kit/Html.tsx'
import { Page } from '../../kit/Page.tsx'
import { Missing, Shown } from '../../kit/states.tsx'
import { type Column, Table } from '../../kit/Table.tsx'
import { Tabs } from '../../kit/Tabs.tsx'
import { Named } from '../../kit/whose.tsx'

const form = { wide: true, done: 'Noted. ' }
/**
 * `stays` and the look are shared by both add buttons; `as const` keeps 'soft' a literal type
 * rather than any string.
 */
const adding = { ...form, icon: Plus, look: 'soft', stays: true } as const
/**
 * Shared by the working edit button and the one that refuses, so that both look the same.
 */
const editFace = { label: 'Edit', icon: Pencil, look: 'ghost' } as const

/** What was said and agreed with one person, and what the person has said in the check-ins. */
export default function GdfFeedbackNotes({ recId, name, recType }: HelpSubject) {
  const subject = { recId, name, recType }
  const delivered = useSubscription('gdfhappyhelpOne', subject)
  const history = useAnswer('getgdfDataOne', state.school, subject)
  const about = { schoolId: state.school, recId }
  // The queries below select by school and `recId` alone, so entries with the same `recId` but
  // another `recType` have to be dropped here.
  const isOfKind = (entry: HelpSubject) => entry.recType === recType
  // Entries of the same `noteDt` are ordered by `creationDate`, the latest first.
  const newestFirst = { sort: { noteDt: -1, creationDate: -1 } } as const
  // The type must equal the one that the insert below writes: 'Notes' in the plural here, but
  // 'Action' in the singular.
  const notes = HappyHelp.find({ type: 'Notes', ...about }, newestFirst)
    .filter(isOfKind)
    .map(note => <Note key={note._id} of={note} />)
  const actions = HappyHelp.find({ type: 'Action', ...about }, newestFirst)
    .filter(isOfKind)
    .map(one => <Action key={one._id} of={one} />)
  // Takes the subscription along, because an empty result alone does not tell whether the entries
  // have arrived yet.
  const none = <Missing of={delivered}>No Data</Missing>
  const start = (day: Day) => ({ noteDt: dateOf(day) })

  return (
    <Page title={`${recId} ${name}`} about="Session Notes">
      <div class="flex flex-wrap gap-2">
        <FormButton
          {...adding}
          label="Add Notes"
          title="Insert Session Notes"
          schema={NoteForm}
          start={start}
          stamp={{ ...about, ...subject }}
          save={note => HappyHelp.insert({ ...note, type: 'Notes' })}
        />
        <FormButton
          {...adding}
          label="Add Actions"
          title="Insert Action"
          schema={ActionForm}
          fields={['noteDt', 'notes', 'doneByDt']}
          start={start}
          stamp={{ ...about, ...subject, status: 'Open' }}
          save={action => HappyHelp.insert({ ...action, type: 'Action' })}
        />
      </div>
      <Tabs
        tabs={[
          ['Notes', () => (notes.length ? notes : none)],
          ['Actions', () => (actions.length ? actions : none)],
          ['Data', () => <Shown of={history}>{rows => <History of={rows} />}</Shown>],
        ]}
      />
    </Page>
  )
}

/**
 * Compares account ids rather than the writer's name, which is only displayed.
 */
const isOwn = (entry: HelpNote | HelpAction) => entry.creationUId === account.value

/**
 * Returns a handler, so that `deny('edit')` can be given to `onClick` without showing the message
 * during rendering.
 */
const deny = (deed: string) => () => toast.error(`You are not allowed to ${deed}. This is not your entry`, 'Denied')

interface EntryProps {
  of: HelpNote | HelpAction
  /** Goes on in the line of its writer. */
  more?: string
  /**
   * Chosen by the caller, since notes and actions differ in who may edit what; deletion follows
   * one rule and stays in `Entry`.
   */
  edit: ComponentChildren
  children?: ComponentChildren
}

/**
 * Only the writer gets a delete button that removes the entry; for others a button with the same
 * label just explains the refusal.
 */
const Entry = ({ of, more, edit, children }: EntryProps) => (
  <Named name={[formatDay(of.noteDt), of.creationBy].join(', ')} class="card-box grid grid-cols-1 gap-2">
    <p class="text-base-content/70 text-sm">
      Created Date {formatDay(of.noteDt)}
      {of.creationBy && ` by ${of.creationBy}(${of.creationId})`} {more}
    </p>
    <Html of={of.notes} />
    {children}
    <footer class="-mx-2 -mb-2 flex justify-end">
      {edit}
      {isOwn(of) ? (
        <DeleteButton run={() => HappyHelp.remove(of._id)} done="It has been deleted." />
      ) : (
        <FaceButton label="Delete" icon={Trash2} look="ghost" onClick={deny('delete')} />
      )}
    </footer>
  </Named>
)

function Note({ of }: { of: HelpNote }) {
  // The writer can change the text only; the date of the note is not among the fields.
  const edit = isOwn(of) ? (
    <FormButton
      {...form}
      {...editFace}
      title="Update Session Notes"
      stays
      schema={NoteForm}
      fields={['notes']}
      record={of}
      save={change => HappyHelp.update(of._id, change)}
    />
  ) : (
    <FaceButton {...editFace} onClick={deny('edit')} />
  )
  return <Entry of={of} edit={edit} />
}

function Action({ of }: { of: HelpAction }) {
  // Anybody who sees the action may report progress on it, but its text is open to its writer
  // alone.
  const progress = ['doneByDt', 'status', 'statusComment'] as const
  const edit = (
    <FormButton
      {...form}
      {...editFace}
      title="Update Action"
      stays
      schema={ActionForm}
      fields={isOwn(of) ? ['notes', ...progress] : progress}
      record={of}
      save={change => HappyHelp.update(of._id, change)}
    />
  )
  // The trailing space parts it from the status, as in "To be done by … Status:Open"; without a
  // date the line begins with the status.
  const until = of.doneByDt ? `To be done by ${formatDay(of.doneByDt)} ` : ''
  return (
    <Entry of={of} more={`${until}Status:${of.status}`} edit={edit}>
      {of.statusComment && (
        <div class="border-base-300 border-l-2 pl-3">
          <p class="text-base-content/70 text-sm">
            Last update Date {ldate(of.modiDate)}
            {of.modiBy && ` by ${of.modiBy}`}
          </p>
          <Html of={of.statusComment} />
        </div>
      )}
    </Entry>
  )
}

const historyColumns: Column<HistoryRow>[] = [
  ['Date', row => <span class="whitespace-nowrap">{formatDay(row.dt)}</span>],
  ['Time Taken', row => row.timeTaken],
  ['Answered by', row => row.by],
  ['Mental State', row => row.state],
  ['Reason due to', row => row.reason],
  ['Reason Description', row => row.reasonDesc],
  ['Help Asked', row => row.help],
]

/**
 * An empty history shows the table's own text, not the `none` of the other tabs, which depends on
 * the subscription.
 */
const History = ({ of }: { of: HistoryRow[] }) => (
  <>
    <h2 class="font-semibold">Data entered by subject</h2>
    <Table rows={of} columns={historyColumns} empty="No Data" />
  </>
)
