/*
 * Lets the office see which classes have their attendance for a day, and take it for any class.
 * The page itself holds the one roll call in progress and the subscription to the classes, and
 * passes them down, so the calendar in the first tab and the form in the second work on the same
 * entry. The calendar's day lives outside the component and is the starting date of that entry.
 * Records and classes are read from the caches while rendering.
 */
import { CircleCheck, CircleX, ClipboardCheck } from 'lucide-preact'
import type { RollCallLine } from '../../../contract/attendance/calls.ts'
import type { Classyear as SchoolClass } from '../../../contract/classes/classyear.ts'
import { runningFirst } from '../../../contract/classes/years.ts'
import { type Day, dateOf } from '../../../contract/days.ts'
import { subjectCalled } from '../../../contract/people/names.ts'
import { choosing } from '../../core/device/clock.ts'
import { school } from '../../core/person/session.ts'
import { personal, state } from '../../core/person/state.ts'
import type { Asked } from '../../core/service/answers.ts'
import { ClassOther, Classyear, SchoolOther } from '../../core/service/caches.ts'
import { useSubscription } from '../../core/service/subscriptions.ts'
import { Choice } from '../../kit/Choice.tsx'
import { Card, Page } from '../../kit/Page.tsx'
import { Arrived } from '../../kit/states.tsx'
import { Tabs } from '../../kit/Tabs.tsx'
import { AbsenceCharts } from '../reports/AbsenceCharts.tsx'
import { OfficeReports } from '../reports/OfficeReports.tsx'
import { DateField, DayCalendar, LoadButton } from '../TakingParts.tsx'
import { dayProblem, useTaking } from '../taking.ts'
import { type ClassTaking, type Lesson, LessonChoices, ofClass, Roll } from './Roll.tsx'

/** The day last chosen in the calendar: it is still the one on coming back. */
const chosenDay = choosing(personal<Day | undefined>(undefined))

/** The office's page for the attendance of all classes: who has taken it, taking it for any, and what it comes to. */
export default function SchlAttendence() {
  const classes = useSubscription('attendListCls')
  // Unlike the page of a single class, nothing here names a class: there is one entry for the
  // whole school, and the class is one of its choices. The terms in ofClass are spread last, so
  // they would win over a term of the same name above.
  const taking = useTaking<Lesson, RollCallLine>({
    about: ['school attendance'],
    start: { date: chosenDay.value },
    problem,
    ...ofClass,
  })
  return (
    <Page title="Attendance Management" icon={ClipboardCheck} wide>
      <Tabs
        tabs={[
          ['Details', () => <Details taking={taking} classes={classes} />],
          ['Attendance', () => <EnterAttendance taking={taking} />],
          ['Report', () => <OfficeReports />],
          ['Dash', () => <AbsenceCharts />],
        ]}
      />
    </Page>
  )
}

/**
 * Gives the first obstacle to loading a roll call, or undefined if there is none. A missing class
 * type is named before a wrong date: with tomorrow's date and no type, the type is asked for
 * first, and only then comes 'Date is in future'. Without a date, the first check is passed over
 * and dayProblem asks for the date. The class comes last.
 */
function problem({ date, classType, classId }: Lesson) {
  if (date && !classType) return 'Class Type needs to be entered'
  return dayProblem(date) ?? (classId ? undefined : 'Class needs to be entered')
}

/** Those in use first, and of these the main classes. */
const schoolClasses = () =>
  runningFirst(
    Classyear.find({ schoolID: state.school }, { sort: { year: -1, class1: 1, section: 1 } }),
    school()?.currYear,
  ).sort((a, b) => rankOf(b) - rankOf(a))
/**
 * Status weighs more than type: a main class with a status gets 3, another with a status 2, a main
 * class without one 1, the rest 0. The sort is descending and stable, so classes of equal rank
 * keep the order that runningFirst gave them.
 */
const rankOf = ({ status, typeOfClass }: SchoolClass) => (status ? 2 : 0) + (typeOfClass === 'Main' ? 1 : 0)

/**
 * The filter drops a missing section, so that no space trails: '10' and 'A' give '10 A', while
 * '10' alone stays '10'.
 */
const nameOf = ({ class1, section }: SchoolClass) => [class1, section].filter(Boolean).join(' ')

/**
 * The cards wait for both subscriptions. If they were drawn with the classes alone, each class
 * would look as if its attendance hadn't been taken until the records came.
 */
function Details({ taking, classes }: { taking: ClassTaking; classes: Asked }) {
  const date = chosenDay.value
  // Here the day goes through dateOf, as it does in the query of each card. The two must agree, or
  // the cards would look for records of another day than the one subscribed to.
  const taken = useSubscription('attendList', dateOf(date))
  return (
    <div class="grid grid-cols-1 items-start gap-4 lg:grid-cols-[24rem_minmax(0,1fr)]">
      <Card>
        <DayCalendar of={taking} day={chosenDay} />
      </Card>
      <div class="grid grid-cols-1 gap-3">
        <h2>
          List of Class/Groups and attendance on <b class="whitespace-nowrap">{date}</b>. Click on the Calendar to
          Change the Date.
        </h2>
        <Arrived of={[classes, taken]}>
          <div class="grid grid-cols-[repeat(auto-fill,minmax(9rem,1fr))] gap-3">
            {schoolClasses().map(of => (
              <ClassCard key={of._id} of={of} date={date} />
            ))}
          </div>
        </Arrived>
      </div>
    </div>
  )
}

/**
 * A class can have several records on one day, one for each lesson taken, and each gets its own
 * line. A single record is enough for the check mark, so the mark doesn't say that every lesson
 * was covered.
 */
function ClassCard({ of, date }: { of: SchoolClass; date: Day }) {
  const taken = ClassOther.find({ type: 'Absence', classId: of._id, createdDt: dateOf(date) })
  // The icon follows from the count alone: no record gives the cross, one or more the check. Its
  // label says the same in words, for those who can't see icon or colour.
  const Mark = taken.length ? CircleCheck : CircleX
  return (
    <article class="card-box wrap-anywhere flex flex-col gap-0.5" aria-label={`${nameOf(of)} (${of.year})`}>
      <h3 class="font-semibold">{nameOf(of)}</h3>
      <small class="text-base-content/70">
        {of.year} {of.typeOfClass}
      </small>
      {taken.map(({ _id, subject }) => (
        <small key={_id}>{subject === 'None' ? 'All Day' : subject}</small>
      ))}
      <Mark
        class={`mt-auto self-end ${taken.length ? 'text-success' : 'text-error'}`}
        role="img"
        aria-label={taken.length ? 'Taken' : 'Not taken'}
      />
    </article>
  )
}

/**
 * The load button is there only while no roll call is loaded. Its wrapper stays in the grid and is
 * hidden when empty, which spares a blank gap below the roll.
 */
function EnterAttendance({ taking }: { taking: ClassTaking }) {
  // The subjects offered are the courses of the whole school, sorted by code, and not those of the
  // chosen class. Code and name are joined into one string, which is all that LessonChoices gets
  // of a course.
  const courses = SchoolOther.find({ type: 'course', schoolID: state.school }, { sort: { code: 1 } })
  // A new class goes through taking.choose, which drops the loaded roll call, asks first if there
  // are unsaved marks, and refuses while a submit is under way. The value shown comes from
  // taking.chosen, so after a refusal the former class still stands.
  return (
    <Card title="Enter Attendance">
      <div class="grid max-w-3xl grid-cols-1 gap-4">
        <div class="grid gap-4 sm:grid-cols-2">
          <DateField of={taking} />
          <LessonChoices of={taking} subjects={courses.map(each => `${each.code} ${subjectCalled(each)}`)} />
          <Choice
            label="Class"
            placeholder="<Select>"
            options={schoolClasses().map(of => ({ value: of._id, label: `${nameOf(of)} (${of.year})` }))}
            value={taking.chosen.classId}
            onValue={classId => taking.choose({ classId })}
          />
        </div>
        <Roll of={taking} numbers="ID - Roll No" />
        <div class="grid empty:hidden sm:justify-self-start">{!taking.rollCall && <LoadButton of={taking} />}</div>
      </div>
    </Card>
  )
}
