/*
 * Offers the teacher's actions on homework and assessments, with the `method` prop choosing the
 * service call and, for notices and copies, the wording as well. Each button passes what its `ask`
 * step yields on to `run`, and undefined stands for no answer. `provided` puts a condition before
 * the question. The conditions build on one another: both dates are needed before showing, and an
 * item has to be shown before the class is notified.
 */
import { Bell, CalendarDays, Copy, Eye, EyeOff } from 'lucide-preact'
import type { ComponentChildren } from 'preact'
import { formatDay, oddDay, today } from '../../../contract/days.ts'
import { type Assigned, datesProblem, type Topic } from '../../../contract/homework/content.ts'
import { state } from '../../core/person/state.ts'
import { call } from '../../core/service/connection.ts'
import { useSubscription } from '../../core/service/subscriptions.ts'
import { type Asking, asking } from '../../core/work/actions.ts'
import { ask, oops, toast } from '../../core/work/notices.ts'
import { ActionButton } from '../../kit/ActionButton.tsx'
import { copyTargets } from './classes.ts'

/** What a teacher does with homework and with an assessment alike. */

export const ItemActions = ({ children }: { children: ComponentChildren }) => (
  <div class="grid grid-cols-2 gap-2 sm:flex sm:flex-wrap [&>.btn]:px-3 [&>.btn]:py-1.5 [&>.btn]:leading-tight [&>.btn>svg]:shrink-0">
    {children}
  </div>
)

/** Asks, unless something has to be done first: that is said instead. */
export const provided = <T,>(first: string | false | undefined, question: Asking<T>): Asking<T> =>
  first ? async () => void toast.error(first, 'error') : question

/**
 * `Method` narrows the service calls a button accepts, so homework and assessment variants can
 * share it without taking a call meant for another button.
 */
interface Props<Method> {
  label: string
  of: Topic & Assigned
  /** The ids of the records that it consists of, where it is more than one. */
  parts?: readonly string[]
  method: Method
}

interface DatesProps extends Props<'chgdtclshomeworkid' | 'chgdtquizmainid'> {
  /** What the new dates bring about that can't be taken back: it is asked about first. */
  warning?: (dates: Assigned) => string
}

/**
 * Asks for both dates and, where the caller gives a warning, for a second yes. The call also
 * carries the dates that the record had before the change.
 */
export const DatesButton = ({ label, of, method, warning }: DatesProps) => (
  <ActionButton
    label={label}
    icon={CalendarDays}
    look="soft"
    failed={oops}
    ask={async () => {
      const dates = await ask({
        title: 'Change Date - Will overwrite any dates',
        inputs: [
          { label: 'Release Date', type: 'date', oddIn: oddDay, value: of.relDt ?? today() },
          { label: 'Submit Date', type: 'date', oddIn: oddDay, value: of.submitDt ?? today() },
        ],
        cancel: 'Cancel',
        // Receives the values in the order of `inputs`, release before submit.
        refuse: ([release, submit]) => datesProblem(release, submit),
      })
      // Both are undefined when the dialog was cancelled, as `dates` is then empty.
      const [relDt, submitDt] = dates ?? []
      // Stays empty without dates, without a `warning`, or when the warning has nothing to say for
      // these dates.
      const text = dates && warning?.({ relDt, submitDt })
      // A text has to be agreed to before the dates count. Saying no gives undefined, just like
      // cancelling the first dialog; with no text the dates pass straight through.
      return text && !(await asking.sure(text, 'Yes, change it!')()) ? undefined : dates
    }}
    run={([release, submit]) => call(method, of._id, release!, submit!, { relDt: of.relDt, submitDt: of.submitDt })}
    done={result => ['Hi...', `Changed to Dates! ${result}`]}
  />
)

/**
 * Gives false when both dates are set and the message otherwise, which is the form `provided`
 * takes. One missing date is enough: a release date without a submit date still yields "Set Dates
 * first".
 */
export const datesFirst = ({ relDt, submitDt }: Assigned) => !(relDt && submitDt) && 'Set Dates first'

/**
 * Switches between showing and hiding, depending on `show`. The dates are demanded in both
 * directions.
 */
export function ShowButton({ label, of, parts = [], method }: Props<'showclshomeworkid' | 'showquizmain'>) {
  // Assessments wait for their release date.
  const isEarly = method === 'showclshomeworkid' && of.relDt! > today()
  // Empty unless homework is about to be shown ahead of its release date; the question for hiding
  // doesn't use it.
  const early = isEarly ? ` They see it at once, and not only on ${formatDay(of.relDt)}.` : ''
  const [question, yes, done] = of.show
    ? ['Hide from Students!', 'Yes, hide it!', 'Changed to Hide!']
    : [`Show to Students!${early}`, 'Yes, change to show!', 'Changed to Show!']
  // `run` passes the flag as it stands now, not the one wanted: showing a hidden item sends false.
  // `!!` turns a missing flag into false.
  return (
    <ActionButton
      label={label}
      icon={of.show ? EyeOff : Eye}
      look="soft"
      failed={oops}
      sends={of.show ? [] : [of._id, ...parts]}
      ask={provided(datesFirst(of), asking.sure(question, yes))}
      run={() => call(method, of._id, !!of.show)}
      done={['Hi...', done]}
    />
  )
}

/**
 * For each method, the label of the first choice and then the message for an item that isn't shown
 * yet. The keys are also the methods that NotifyButton accepts.
 */
const notices = {
  notifyclshomeworkid: ['Inform Class of Assignment', 'First set Flag to show for Class before Notifying'],
  notifyclsquiz: ['Inform Class of Assessment', 'First set flag to show before Notifying'],
} as const

/**
 * Sends the chosen value as `type`: "1" informs the class, "2" reminds it.
 */
export function NotifyButton({ label, of, parts = [], method }: Props<keyof typeof notices>) {
  const [inform, showFirst] = notices[method]
  const choices = [
    { value: '1', label: inform },
    { value: '2', label: 'Remind for Completion' },
  ] as const
  return (
    <ActionButton<'1' | '2', string>
      label={label}
      icon={Bell}
      look="soft"
      sends={[of._id, ...parts]}
      ask={provided(
        !of.show && showFirst,
        asking.radio('Send Notification to Class', choices, { missing: 'You need to select something!' }),
      )}
      run={type => call(method, { _id: of._id, type })}
      done={result => ['Okay!', `Notified Class ${result}`]}
    />
  )
}

const fromClass = { title: 'Select class', missing: 'You need to select something!', done: 'Copied to class' }
const fromRepository = { title: 'select class', missing: 'You need to select class :)', done: 'Moved to class' }

/**
 * The keys are the methods that CopyButton accepts, so a new way of copying needs its wording
 * here. The last entry changes just the closing message and keeps the rest.
 */
const copies = {
  moveclshwcls: fromClass,
  moveclsquiztocls: fromClass,
  moveSchlHomeWork: fromRepository,
  moveSchlQuizWork: fromRepository,
  movetoClsWork: { ...fromRepository, done: 'Moved to VaziDudez' },
}

export function CopyButton({
  label,
  of,
  parts = [],
  method,
  mainOnly,
}: Props<keyof typeof copies> & { mainOnly?: boolean }) {
  // The button stays disabled while this subscription is busy.
  const classes = useSubscription('classes1')
  const { title, missing, done } = copies[method]
  return (
    <ActionButton
      label={label}
      icon={Copy}
      look="soft"
      disabled={classes.busy}
      toast
      sends={[of._id, ...parts]}
      ask={asking.choice(title, copyTargets(mainOnly), { missing })}
      run={classId => call(method, state.school!, classId, of._id, new Date())}
      done={['Info', done]}
      failed={['error', 'Ooops! ..met with an error ']}
    />
  )
}

/**
 * Builds the question without asking it. What it returns has to be called to get the reply, as
 * DatesButton does with its own `asking.sure`.
 */
export const askToKeep = () =>
  asking.sure(
    'This will move the content to a central repo that can be reused in future. If this already exists, it will be overwritten.!',
    'Yes, move it!',
  )

/**
 * Title and text, in the order that the `done` prop of the buttons above has them.
 */
export const kept = ['Moved!', 'Record has been copied to central repo.'] as const

export const deleteWarning =
  'You should not delete if Students have posted answer. You will not be able to recover this!'
