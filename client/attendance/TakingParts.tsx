import type { ComponentChildren } from 'preact'
import { type Day, today } from '../../contract/days.ts'
import { lday } from '../core/school/helpers.ts'
import { _ } from '../core/texts/index.ts'
import { toast } from '../core/work/notices.ts'
import { Button } from '../kit/Button.tsx'
import { Calendar } from '../kit/calendar/Calendar.tsx'
import { Dialog } from '../kit/Dialog.tsx'
import { CloseButton, useOpen } from '../kit/DialogButton.tsx'
import { TextField } from '../kit/TextField.tsx'
import type { Marked, Taking } from './taking.ts'

/** What the sheets of a class, of the office and of the staff have in common. */

interface Of<Chosen extends { date: Day }, Line extends Marked> {
  of: Taking<Chosen, Line>
}

export const DateField = ({ value, onValue }: { value: Day; onValue: (date: Day) => void }) => (
  <TextField label={_('clsAbsence_26', 'Attendance Date')} type="date" max={today()} {...{ value, onValue }} />
)

/** Chooses the day that a page works on. `onDay` answers whether it was taken. */
export function DayCalendar({ chosen, onDay }: { chosen: Day; onDay: (day: Day) => Promise<boolean> }) {
  async function choose(day: Day) {
    if (day > today()) toast.error("Date for attendance can't be in future", 'Error')
    else if (await onDay(day)) toast.info(`${day} date selected`)
  }
  return <Calendar views={['month']} chosen={chosen} onDay={choose} />
}

const Warning = ({ label, onClick, children }: { label: string; onClick: () => void; children: ComponentChildren }) => (
  <div class="alert alert-warning alert-soft">
    <span class="grow">{children}</span>
    <Button look="soft" onClick={onClick}>
      {label}
    </Button>
  </div>
)

/** What to know of a sheet before submitting it. */
export const Warnings = <Chosen extends { date: Day }, Line extends Marked>({ of }: Of<Chosen, Line>) => (
  <>
    {of.isOverdue && (
      <Warning label="Discard them" onClick={of.reset}>
        These marks are of {lday(of.chosen.date)} and were never submitted. Submit them for that day, or discard them,
        to take today’s attendance.
      </Warning>
    )}
    {of.sheet?.pCheck && (
      <Warning label={_('clsAbsence_33', 'Reset')} onClick={of.reset}>
        {_(
          'clsAbsence_32',
          'Attendance Record for this date is already present. If you submit again, the data will be overwritten.',
        )}
      </Warning>
    )}
  </>
)

/** Loads the sheet, and once it is there submits it. */
export function NextStep<Chosen extends { date: Day }, Line extends Marked>({
  of,
  onDone,
}: Of<Chosen, Line> & { onDone?: () => void }) {
  return of.sheet ? (
    <Button busy={of.submit.busy} onClick={async () => (await of.submit()) && onDone?.()}>
      {_('clsAbsence_41', 'Submit')} {of.isOverdue && `for ${lday(of.chosen.date)}`}
    </Button>
  ) : (
    <Button busy={of.load.busy} onClick={of.load}>
      {_('clsAbsence_31', 'Record Attendance')}
    </Button>
  )
}

/** A button and the dialog in which the sheet is filled in. Closing it loses nothing. */
export function TakingDialog<Chosen extends { date: Day }, Line extends Marked>(
  props: Of<Chosen, Line> & { label: string; children: ComponentChildren },
) {
  const { of, label, children } = props
  // Whoever comes back to marks that aren't recorded yet finds them open.
  const dialog = useOpen(of.unsaved)
  const actions = (
    <>
      <CloseButton label={_('clsAbsence_42', 'Close')} />
      <NextStep of={of} onDone={dialog.close} />
    </>
  )
  return (
    <>
      <Button class="sm:justify-self-start" onClick={dialog.open}>
        {label}
      </Button>
      {dialog.shown && (
        <Dialog
          title={_('clsAbsence_25', 'Enter Attendance')}
          onClose={dialog.close}
          light={!of.sheet}
          wide
          actions={actions}
        >
          <div class="grid grid-cols-1 gap-4">{children}</div>
        </Dialog>
      )}
    </>
  )
}
