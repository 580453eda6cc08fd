/*
 * Wraps the calendar so that pressing an entry opens a dialog with its details. The pressed entry
 * is held in one signal: `choose` sets it, and closing the dialog sets it back to undefined, which
 * removes the dialog. Callers can't pass `onEntry` themselves, since the wrapper needs it.
 */
import { useSignal } from '@preact/signals'
import dayjs from 'dayjs'
import type { ComponentProps } from 'preact'
import { isSafe } from '../core/navigation/links.ts'
import { EventList } from '../core/service/caches.ts'
import { Calendar, type CalendarEntry } from '../kit/calendar/Calendar.tsx'
import { place } from '../kit/calendar/calendarEntries.ts'
import { Dialog } from '../kit/Dialog.tsx'
import { CloseButton } from '../kit/DialogButton.tsx'
import { OutsideLink } from '../kit/OutsideLink.tsx'
import { mayChange, pageOf } from './events/changing.ts'

/** A calendar whose entries tell more when they are pressed. */
export function EventCalendar(props: Omit<ComponentProps<typeof Calendar>, 'onEntry'>) {
  const chosen = useSignal<CalendarEntry | undefined>(undefined)
  const choose = (entry: CalendarEntry | undefined) => {
    chosen.value = entry
  }
  return (
    <>
      <Calendar {...props} onEntry={choose} />
      {chosen.value && <EventModal of={chosen.value} onClose={() => choose(undefined)} />}
    </>
  )
}

function EventModal({ of, onClose }: { of: CalendarEntry; onClose: () => void }) {
  // The `!` presumes that an entry pressed in the calendar has a place; without one the
  // destructuring would throw.
  const { from, to, time } = place(of)!
  // May find nothing, and then the Select link is left out.
  const event = EventList.findOne(of.event)
  const minute = (moment: string) => dayjs(moment).format('DD-MMM-YY HH:mm')
  // An entry with a time shows minutes, such as '05-Mar-24 09:30', and its end only if that is
  // later than the start. Otherwise `false` takes the place of the text and the line is skipped
  // below.
  const lines = time
    ? [
        ['Start: ', minute(of.start)],
        ['End  : ', of.end > of.start && minute(of.end)],
      ]
    : [
        ['Start Date: ', from],
        ['End Date  : ', to],
      ]
  return (
    <Dialog
      title="Calendar Event Detail"
      onClose={onClose}
      actions={
        <>
          {event && mayChange(event) && (
            <a class="btn btn-ghost" href={pageOf(event)}>
              Select
            </a>
          )}
          {of.url && isSafe(of.url) && (
            <OutsideLink to={of.url} class="btn btn-soft btn-primary">
              Open Link
            </OutsideLink>
          )}
          <CloseButton />
        </>
      }
    >
      <h3 class="wrap-anywhere mb-2 font-semibold">{of.title}</h3>
      {!time && <p>It is an All day event.</p>}
      {lines.map(([label, value]) => value && <p key={label}>{label + value}</p>)}
    </Dialog>
  )
}
