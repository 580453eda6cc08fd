/*
 * Shows the calendar in three uses: fixed entries around today, a timetable worked out for
 * whatever days are on display, and a month in which a day is picked. Clicking an entry in the
 * first two raises a notice with its title.
 */
import { useSignal } from '@preact/signals'
import dayjs from 'dayjs'
import { toast } from '../../client/core/work/notices.ts'
import { Calendar, type CalendarEntry } from '../../client/kit/calendar/Calendar.tsx'
import { Card } from '../../client/kit/Page.tsx'

/**
 * Counts from today, so -1 is yesterday. Dates written year first sort as text in the order of
 * time, which the comparisons below rely on.
 */
const day = (offset: number) => dayjs().add(offset, 'day').format('YYYY-MM-DD')
const on = (offset: number, title: string, from: string, to: string, backgroundColor?: string): CalendarEntry => ({
  title,
  start: `${day(offset)}T${from}`,
  end: `${day(offset)}T${to}`,
  backgroundColor,
})

/**
 * Worked out once, when the module loads; a page left open past midnight keeps the earlier days.
 */
const school: CalendarEntry[] = [
  on(0, 'Sports Day rehearsal', '09:00', '10:30', '#53a93f'),
  on(0, 'Maths 5 A', '11:00', '11:45', '#f98203'),
  on(0, 'Library hour', '12:00', '12:45'),
  on(0, 'Bus 4 leaves early', '14:30', '14:40', '#c9372c'),
  on(1, 'Fee reminder', '00:00', '23:59'),
  { title: 'Science Fair', start: `${day(2)}T00:00`, end: `${day(5)}T24:00`, allDay: true, backgroundColor: '#8250df' },
]

const periods = ['09:00', '09:45', '10:45', '11:30', '13:00']
const subjects = ['Maths', 'English', 'Science', 'History', 'Art']

/** Lessons are worked out for the days on display only. */
function lessons(from: string, to: string) {
  const list: CalendarEntry[] = []
  // `to` is included. Day.js dates don't change in place, so the sum must be assigned, or the loop
  // would not end. Sunday is day 0 and gets no lessons.
  for (let date = dayjs(from); date.format('YYYY-MM-DD') <= to; date = date.add(1, 'day'))
    if (date.day())
      for (const [i, time] of periods.entries()) {
        const at = date.format('YYYY-MM-DD')
        // Shifts the subjects by one each day: Monday's first period is `subjects[1]`, English,
        // and Friday's last is (4 + 5) % 5 = 4, Art.
        const title = subjects[(i + date.day()) % 5]!
        list.push({ title, start: `${at}T${time}`, end: `${at}T${time}`, allDay: false, backgroundColor: '#F98203' })
      }
  return list
}

export default function Calendars() {
  const chosen = useSignal(day(-1))
  const open = ({ title }: CalendarEntry) => toast.info(title, 'Calendar Event Detail')
  return (
    <>
      <Card title="School">
        <Calendar entries={() => school} times={false} onEntry={open} />
      </Card>
      <Card title="Timetable">
        <Calendar opens="week" entries={lessons} onEntry={open} />
      </Card>
      <Card title="Working date">
        <Calendar
          views={['month']}
          chosen={chosen.value}
          onDay={date => {
            // Today itself may be chosen. A later day leaves the choice as it was.
            if (date > day(0)) toast.error("Date for attendance can't be in future", 'Error')
            else chosen.value = date
          }}
        />
        <p>Working Date is {chosen.value}</p>
      </Card>
    </>
  )
}
