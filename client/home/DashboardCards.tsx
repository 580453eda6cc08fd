/*
 * Holds the cards of the dashboard: campaigns and feedback that wait for an answer, coming events,
 * the calendar, news, tasks and meetings. Those for campaigns, feedback, tasks and meetings read
 * the client's caches, narrow them to the person through ownLists, and return null when nothing is
 * left, so that no empty card stands on the page. They don't subscribe to anything themselves, so
 * the data must be brought in elsewhere.
 */
import { formatDay, isWithin, momentOn, schoolDay, today } from '../../contract/days.ts'
import type { StaffMeeting, StudentMeeting } from '../../contract/meetings/oneOnOne.ts'
import { feedbackFrom, staffMeetings, studentMeetings } from '../../contract/meetings/open.ts'
import { openTasks } from '../../contract/planning/openTasks.ts'
import { runsOn } from '../../contract/wellbeing/campaign.ts'
import { awaits } from '../../contract/wellbeing/targets.ts'
import { linkTo } from '../core/navigation/addresses.ts'
import { openLinkRule } from '../core/navigation/links.ts'
import { slidePanel } from '../core/navigation/slidePanel.ts'
import { ownLists } from '../core/person/own.ts'
import { state } from '../core/person/state.ts'
import { ldate, ldatet } from '../core/school/helpers.ts'
import { Campaign, Classptm, OneOnOne, OneOnOneStaff, ToDo } from '../core/service/caches.ts'
import { _ } from '../core/texts/index.ts'
import { OutsideLink } from '../kit/OutsideLink.tsx'
import { Card } from '../kit/Page.tsx'
import { ScrollBox } from '../kit/ScrollBox.tsx'
import { NoData } from '../kit/states.tsx'
import { classLessons, EventCalendar, ownEntries, Upcoming } from '../planning/index.ts'
import { NewsList } from '../website/index.ts'

// What waits

export function Campaigns() {
  // The query picks the main documents, and the two tests then run on each of them. A campaign
  // must both await this person and run on the school's present day; one that fails either isn't
  // listed.
  const open = Campaign.find({ doctype: 'Main' }).filter(each => awaits(each, ownLists()) && runsOn(each, schoolDay()))
  if (!open.length) return null
  return (
    <Card title={_('dash1_0', 'Response Required!')}>
      <div class="-mx-2">
        {open.map(({ _id, campaignDesc, campaignType, stDate }) => (
          <a key={_id} class={row} href={linkTo('/campaignlaunch/:id', _id)}>
            <b class="text-primary">{campaignDesc}</b>
            <small>
              {_('dash1_1', 'Type')}: {campaignType} {stDate && `${_('dash1_2', 'Open on')} ${ldate(stDate)}`}
            </small>
          </a>
        ))}
      </div>
    </Card>
  )
}

export function Feedback() {
  // The query limits the feedback to what concerns the person, the filter to what is open on the
  // school's present day. The empty default of section below keeps "undefined" out of the text:
  // class1 "5" with section "A" reads 5A, and without a section just 5.
  const open = Classptm.find(feedbackFrom(ownLists())).filter(each =>
    isWithin(schoolDay(), each.startDate, each.endDate),
  )
  if (!open.length) return null
  return (
    <Card title={_('dash1_9', 'Feedback')}>
      <div class="-mx-2">
        {open.map(({ _id, code, desc, class1, section = '', startDate, endDate }) => (
          <a key={_id} class={row} href={linkTo('/ptmlaunch/:id', _id)}>
            <b class="text-primary">
              {code}-{desc}
            </b>
            <small>
              Class: {class1 + section} StartDate: {formatDay(startDate)} EndDate: {formatDay(endDate)}
            </small>
          </a>
        ))}
      </div>
    </Card>
  )
}

/**
 * Shared by the rows of campaigns, feedback and tasks. It may stand below the first functions that
 * use it, since they read it when they render, after the whole module has run.
 */
const row = 'grid w-full rounded-field px-2 py-1.5 text-left hover:bg-base-200'

// What comes

const lessonColour = '#f45f0b'

/**
 * The three days are only words in the title. Upcoming is passed the colour and no span, so a
 * change of the title doesn't change what is listed.
 */
export const NextDays = () => (
  <Card title={_('dash1_4', 'Upcoming Events & Reminders!(next 3 days)')}>
    <Upcoming lessonColour={lessonColour} />
  </Card>
)

/** With the lessons of the person's students. Teachers have their own in it already, without those of their colleagues. */
export function TodaysCalendar() {
  // The calendar gives the range that it needs, and entries answers with two lists joined: the
  // person's own entries and the lessons of the classes in classlistKey. While there are no own
  // lists, an empty array stands in for the classes. The colour goes to the own entries alone.
  return (
    <Card title={_('dash1_8', 'Calendar!')}>
      <EventCalendar
        views={['week', 'day']}
        opens="day"
        entries={(from, to) => [
          ...ownEntries({ from, to }, lessonColour),
          ...classLessons(ownLists()?.classlistKey ?? [], { from, to }),
        ]}
      />
    </Card>
  )
}

/**
 * Made once for the module, so NewsList gets the same handler at each render.
 */
const openLink = openLinkRule({ guard: false, leave: ['#', '#a', '/'] })

export const News = () => (
  <Card title={_('dash1_6', 'News!')}>
    <ScrollBox label="News" class="max-h-100 text-sm">
      <NewsList onClick={openLink} />
    </ScrollBox>
  </Card>
)

/**
 * The keys are the priorities as tasks store them, and the same word is printed on the badge. A
 * new priority needs an entry here to get its colour.
 */
const badges = { High: 'badge-error', Medium: 'badge-warning', Normal: 'badge-info' }

export function ToDos() {
  const tasks = ToDo.find({ ...openTasks(ownLists()), schoolId: state.school }, { sort: { todoBy: 1 } })
  if (!tasks.length) return null
  return (
    <Card title="ToDos">
      <div class="-mx-2 max-h-100 overflow-y-auto">
        {tasks.map(
          ({ _id, shortDesc, priority, todoBy, primaryName, teamIds, teamNames, infoIds, infoNames, status }) => (
            <button key={_id} type="button" class={row} onClick={() => slidePanel.showPanel('todoInfo', { id: _id })}>
              <span class="flex flex-wrap items-center gap-x-2">
                <b>{shortDesc}</b>
                <span class={`badge badge-soft badge-sm ${badges[priority]}`}>{priority} Priority</span>
              </span>
              <small>to be done by {ldate(todoBy)}</small>
              <small>
                Responsible: {primaryName} {!!teamIds?.length && `Team: ${teamNames?.join(',')}`}{' '}
                {!!infoIds?.length && `Informed: ${infoNames?.join(',')}`}
              </small>
              <small>Status: {status}</small>
            </button>
          ),
        )}
      </div>
    </Card>
  )
}

/**
 * Both kinds of meeting share this order, the earliest start first. The two finders below are
 * functions so that the day and the person's lists are read anew at each call, not once when the
 * module loads.
 */
const byStart = { sort: { startDtTime: 1 } } as const
const ofStudents = () => OneOnOne.find(studentMeetings(ownLists(), momentOn(today())), byStart)
const ofStaff = () => OneOnOneStaff.find(staffMeetings(ownLists(), momentOn(today())), byStart)

export const StudentMeetings = () => <Meetings title="Meetings - Student" of={ofStudents()} />
export const StaffMeetings = () => <Meetings title="Meetings - Staff" of={ofStaff()} />

/** News of a meeting lead to it. */
export function ToldMeeting() {
  // The id in state.record doesn't say which kind of meeting it is, so both lists are searched.
  // They are the same lists that the two cards use: a meeting that has dropped out of those isn't
  // found here either, and the sentence is shown instead.
  const told = [...ofStudents(), ...ofStaff()].filter(each => each._id === state.record)
  return told.length ? <Meetings title="Meeting" of={told} /> : <NoData>This meeting is not to come any more</NoData>
}

/**
 * Takes both kinds of meeting, also mixed in one list. The presence of a key tells them apart:
 * with studentIdKey the student's name is shown, without it the staff member's. classIdp is
 * printed only where the meeting has it.
 */
function Meetings({ title, of }: { title: string; of: (StudentMeeting | StaffMeeting)[] }) {
  if (!of.length) return null
  return (
    <Card title={title}>
      <div class="grid gap-3">
        {of.map(meeting => (
          <article key={meeting._id} class="grid text-sm">
            <p>
              Meeting of <b>{'studentIdKey' in meeting ? meeting.studentName : meeting.staffName}</b> with{' '}
              <b>{meeting.creationBy}</b> Scheduled for {ldatet(meeting.startDtTime)}{' '}
              {'classIdp' in meeting && meeting.classIdp}
            </p>
            <p class="text-base-content/70">{meeting.meetInfo}</p>
            {meeting.meetingURL && (
              <p>
                Meeting URL: <OutsideLink to={meeting.meetingURL} />
              </p>
            )}
          </article>
        ))}
      </div>
    </Card>
  )
}
