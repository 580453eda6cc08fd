/*
 * Lists the periods of the class in context as cards that lead to their details, and offers a form
 * to insert another. The form shares its fields with the one for editing, but saves a new record
 * that is marked as replacing others.
 */
import { ChevronRight, Plus } from 'lucide-preact'
import { formatDay } from '../../../contract/days.ts'
import { isGiven, periodDays, type TimetablePeriod } from '../../../contract/planning/timetable.ts'
import { linkTo } from '../../core/navigation/addresses.ts'
import { state } from '../../core/person/state.ts'
import { formatcls } from '../../core/school/helpers.ts'
import { EventListT } from '../../core/service/caches.ts'
import { _ } from '../../core/texts/index.ts'
import { Cards, RecordCard } from '../../kit/Cards.tsx'
import { FormButton } from '../../kit/form/FormDialog.tsx'
import { Page } from '../../kit/Page.tsx'
import { periodForm, useTimetable } from './periods.ts'

const coversDays =
  'In these days it takes the place of what the class has at that time, but for what begins later. A weekday that you leave empty keeps its lesson, “NA” means none.'

export default function TimetableList() {
  const { asked, periods } = useTimetable()
  const name = formatcls(state.class)
  // School and class come from the page, as the form has no fields for them. `replaces` is set
  // after the spread, so nothing in the form can override it; it is what makes the promise of
  // `coversDays` to the user.
  const insert = (
    <FormButton
      {...periodForm(coversDays)}
      label="Insert"
      icon={Plus}
      title="Create Timetable entry"
      submit="Add TimeTable"
      reset="Reset TimeTable"
      start={{ eventSchool: state.school, eventFor: state.class }}
      save={period => EventListT.insert({ ...period, replaces: true })}
    >
      <p>Class: {name}</p>
    </FormButton>
  )
  return (
    <Page title={_('Timetable_1', 'Timetable')} classMenu about={name} actions={insert}>
      <Cards of={periods} asked={asked}>
        {period => <PeriodCard of={period} />}
      </Cards>
    </Page>
  )
}

function PeriodCard({ of }: { of: TimetablePeriod }) {
  const title = `Period ${of.eventStartTime} - ${of.eventEndTime}`
  // The set names each subject once: Maths on Monday and Wednesday with Art on Friday gives
  // "Maths, Art". Days whose subject `isGiven` rejects are left out.
  const subjects = new Set(periodDays.map(({ subject }) => of[subject]).filter(isGiven))
  // The `after` classes stretch the link over its nearest positioned ancestor, so more than the
  // small icon can be pressed. An icon has no text, hence the label.
  const open = (
    <a
      class="text-primary after:absolute after:inset-0"
      href={linkTo('/timetablemgmtone/:id', of._id)}
      aria-label={`Open ${title}`}
    >
      <ChevronRight />
    </a>
  )
  return (
    <RecordCard title={title} status={open}>
      <p>{[...subjects].join(', ')}</p>
      <p class="text-base-content/70">
        {formatDay(of.eventStart)} to {formatDay(of.eventEnd)}
      </p>
    </RecordCard>
  )
}
