/*
 * Shows one period of the class with its subject and teacher for each day, and lets it be edited
 * or deleted. The period is picked by `state.record` from what `useTimetable` finds, and the form
 * comes from `periodForm`. Before an edit that shortens the period is saved, `ask` supplies a
 * warning.
 */
import { CalendarClock, Pencil } from 'lucide-preact'
import { teacherOf } from '../../../contract/classes/stays.ts'
import { formatDay } from '../../../contract/days.ts'
import { weekdayNames } from '../../../contract/planning/events.ts'
import { periodDays, type TimetablePeriod } from '../../../contract/planning/timetable.ts'
import { backToList } from '../../core/navigation/router.ts'
import { state } from '../../core/person/state.ts'
import { formatcls } from '../../core/school/helpers.ts'
import { EventListT } from '../../core/service/caches.ts'
import { asking } from '../../core/work/actions.ts'
import { DeleteButton } from '../../kit/ActionButton.tsx'
import { Details } from '../../kit/Details.tsx'
import { FormButton } from '../../kit/form/FormDialog.tsx'
import { Card, Page } from '../../kit/Page.tsx'
import { NotThere } from '../../kit/states.tsx'
import { Table } from '../../kit/Table.tsx'
import { periodForm, useTimetable } from './periods.ts'

export default function TimetableDetail() {
  const { asked, periods, of } = useTimetable()
  // Searched among the periods of the class in context alone, so the id of a period of another
  // class finds nothing here.
  const period = periods.find(each => each._id === state.record)
  // Gives NA while the class record has not arrived, and also for a day without a teacher or with
  // one whom the class doesn't know.
  const nameOf = (teacherId = '') => (of && teacherOf(of, { teacherId })?.teacherName) ?? 'NA'
  return (
    <Page title="Time Table Detail" icon={CalendarClock} actions={period && <Actions of={period} />}>
      {period ? (
        <Card>
          <div class="grid grid-cols-1 gap-4">
            <Details
              of={[
                ['Timetable for: ', formatcls(period.eventFor)],
                ['Period: ', `${period.eventStartTime} to ${period.eventEndTime}`],
                ['Validity: ', `${formatDay(period.eventStart)} to ${formatDay(period.eventEnd)}`],
              ]}
            />
            <Table
              rows={periodDays}
              columns={[
                ['Day', ({ day }) => weekdayNames[day]],
                ['Subject', ({ subject }) => period[subject]],
                ['Teacher', ({ teacher }) => nameOf(period[teacher])],
              ]}
            />
          </div>
        </Card>
      ) : (
        <NotThere of={asked} />
      )}
    </Page>
  )
}

const forSomeDays = 'For a substitute or another lesson on some days, use “Insert” in the list: then this one stays.'

/** The lessons of the days that it loses are gone. */
function ask({ eventStart, eventEnd }: Pick<TimetablePeriod, 'eventStart' | 'eventEnd'>, before: TimetablePeriod) {
  // Only days cut off count as lost. A period from the 1st to the 30th that becomes the 10th to
  // the 20th loses both ends, and the sentence joins them with "and". If it becomes the 1st to the
  // 20th, only the second part remains. The same or wider dates leave the list empty, and `ask`
  // returns false.
  const lost = [
    eventStart > before.eventStart && `before ${formatDay(eventStart)}`,
    eventEnd < before.eventEnd && `after ${formatDay(eventEnd)}`,
  ].filter(Boolean)
  const gone = `The class then no longer has this period ${lost.join(' and ')}.`
  return lost.length > 0 && asking.sure(`${gone} ${forSomeDays}`, 'Yes, it goes')
}

/**
 * Editing changes this very record, whereas "Insert" in the list adds another that replaces it for
 * some days. After a deletion the page has nothing left to show, hence the way back to the list.
 */
const Actions = ({ of }: { of: TimetablePeriod }) => (
  <>
    <FormButton
      {...periodForm(`The class has this period in these days alone. ${forSomeDays}`)}
      label="Edit"
      icon={Pencil}
      look="soft"
      title="Update Event"
      submit="Add Event"
      record={of}
      ask={ask}
      save={change => EventListT.update(of._id, change)}
    >
      <p>School: {of.eventSchool}</p>
      <p>Class: {formatcls(of.eventFor)}</p>
    </FormButton>
    <DeleteButton run={() => EventListT.remove(of._id)} done="Event Deleted." after={backToList} />
  </>
)
