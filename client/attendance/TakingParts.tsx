import { useSignal } from '@preact/signals'
import type { ComponentChildren } from 'preact'
import { useContext } from 'preact/hooks'
import { type Day, formatDay, today } from '../../contract/days.ts'
import type { ChosenDay } from '../core/device/clock.ts'
import { _ } from '../core/texts/index.ts'
import { toast } from '../core/work/notices.ts'
import { Button } from '../kit/Button.tsx'
import { Calendar } from '../kit/calendar/Calendar.tsx'
import { Dialog } from '../kit/Dialog.tsx'
import { CloseButton, useOpen } from '../kit/DialogButton.tsx'
import { Around } from '../kit/discarding.ts'
import { TextField } from '../kit/TextField.tsx'
import type { Marked, Taking } from './taking.ts'

/** What the roll calls of a class, of the office and of the staff have in common. */

interface Of {
  of: Taking<{ date: Day }, Marked>
}

/** Each digit on the way to a date makes another one: where marks would go with the roll call, it counts once the field is left. */
export function DateField({ of }: Of) {
  const typed = useSignal<Day | undefined>(undefined)
  return (
    <TextField
      label={_('clsAbsence_26', 'Attendance Date')}
      type="date"
      max={today()}
      value={typed.value ?? of.chosen.date}
      onValue={date => {
        if (of.unsaved) typed.value = date
        else void of.choose({ date })
      }}
      onBlur={() => {
        const date = typed.value ?? of.chosen.date
        typed.value = undefined
        if (date !== of.chosen.date) void of.choose({ date })
      }}
    />
  )
}

/** Chooses the day that a page works on, and its roll call with it. */
export function DayCalendar({ of, day }: Of & { day: ChosenDay }) {
  async function choose(date: Day) {
    if (date > today()) return toast.error("Date for attendance can't be in future", 'Error')
    if (!(await of.choose({ date }))) return
    day.value = date
    toast.info(`${date} date selected`)
  }
  return <Calendar views={['month']} chosen={day.value} onDay={choose} />
}

const Warning = ({ label, onClick, children }: { label: string; onClick: () => void; children: ComponentChildren }) => (
  <div class="alert alert-warning alert-soft" role="alert" tabIndex={-1}>
    <span class="grow">{children}</span>
    <Button look="soft" onClick={onClick}>
      {label}
    </Button>
  </div>
)

const rollCallId = 'roll-call'

/** To what is to be known of the roll call, else to its first line. */
const goToRollCall = () =>
  document.getElementById(rollCallId)?.querySelector<HTMLElement>('[role=alert], input, select')?.focus()

/** Loads the roll call, and leads whoever pressed it there. */
export const LoadButton = ({ of }: Of) => (
  <Button busy={of.load.busy} onClick={() => of.load().then(() => setTimeout(goToRollCall))}>
    {_('clsAbsence_31', 'Record Attendance')}
  </Button>
)

/**
 * The loaded roll call, from what to know of it to the button that submits it. That stands where nothing was pressed before, so
 * that nobody submits lines that were never in view.
 */
export function RollCallForm({ of, children }: Of & { children: ComponentChildren }) {
  const close = useContext(Around)?.close
  async function submit() {
    if (!(await of.submit()) || !close) return
    of.forgetDay()
    close()
  }
  if (!of.rollCall) return null
  return (
    <section id={rollCallId} class="grid grid-cols-1 gap-4" aria-label={_('clsAbsence_25', 'Enter Attendance')}>
      {of.isOverdue && (
        <Warning label="Discard them" onClick={of.reset}>
          These marks are of {formatDay(of.chosen.date)} and were never submitted. Submit them for that day, or discard
          them, to take today’s attendance.
        </Warning>
      )}
      {of.rollCall.pCheck && (
        <Warning label={_('clsAbsence_33', 'Reset')} onClick={of.reset}>
          {_(
            'clsAbsence_32',
            'Attendance Record for this date is already present. If you submit again, the data will be overwritten.',
          )}
        </Warning>
      )}
      {of.rollCall.record && (
        <Button class="text-error sm:justify-self-start" look="ghost" busy={of.remove.busy} onClick={of.remove}>
          Wrong date or lesson? Delete this record
        </Button>
      )}
      {children}
      <Button class="sm:justify-self-start" busy={of.submit.busy} onClick={submit}>
        {_('clsAbsence_41', 'Submit')} {of.isOverdue && `for ${formatDay(of.chosen.date)}`}
      </Button>
    </section>
  )
}

/** A button and the dialog in which the roll call is filled in. Closing it loses nothing. */
export function TakingDialog({ of, label, children }: Of & { label: string; children: ComponentChildren }) {
  // Whoever comes back to marks that aren't recorded yet finds them open.
  const dialog = useOpen(of.unsaved)
  const actions = (
    <>
      {!of.rollCall && <LoadButton of={of} />}
      <CloseButton label={_('clsAbsence_42', 'Close')} />
    </>
  )
  return (
    <>
      <Button class="sm:justify-self-start" onClick={dialog.open}>
        {label}
      </Button>
      {of.isWaiting && !of.submit.busy && !dialog.shown && (
        <Warning label="Go there" onClick={dialog.open}>
          {of.unsaved ? 'What you marked' : 'The list that you opened'} for {formatDay(of.chosen.date)} is not submitted
          yet.
        </Warning>
      )}
      {dialog.shown && (
        <Dialog
          title={_('clsAbsence_25', 'Enter Attendance')}
          onClose={dialog.close}
          light={!of.rollCall}
          wide
          actions={actions}
        >
          <div class="grid grid-cols-1 gap-4">{children}</div>
        </Dialog>
      )}
    </>
  )
}
