import dayjs from 'dayjs'
import { LayoutDashboard } from 'lucide-preact'
import type { ComponentChildren } from 'preact'
import { SmallScreen } from '../core/router.ts'
import { usrRole } from '../core/session.ts'
import { state } from '../core/state.ts'
import { useSubscription } from '../core/subscriptions.ts'
import { _ } from '../core/texts/index.ts'
import { Page } from '../kit/Page.tsx'
import { Tabs } from '../kit/Tabs.tsx'
import { Hello } from '../messages/index.ts'
import { useCalendars } from '../planning/index.ts'
import { NewDash } from '../setup/index.ts'
import {
  Campaigns,
  Feedback,
  News,
  NextDays,
  StaffMeetings,
  StudentMeetings,
  ToDos,
  TodaysCalendar,
} from './DashboardCards.tsx'
import { Thoughts } from './TopHeader.tsx'

/** What a person has to look at now. */
export default function Dash1() {
  return (
    <Page title={_('schlHomeTile_3', 'Dashboard')} icon={LayoutDashboard}>
      {/* On a wide screen the home beside it shows them already. */}
      {SmallScreen.value && <Thoughts />}
      {usrRole.value?.admin ? (
        <Tabs
          tabs={[
            ['User Dash', () => <UserDash />],
            ['Admin Dash', () => <NewDash />],
          ]}
        />
      ) : (
        <UserDash />
      )}
    </Page>
  )
}

/** In the order in which a phone shows them. */
const cards: [Card: () => ComponentChildren, about: 'now' | 'next'][] = [
  [Hello, 'now'],
  [Campaigns, 'now'],
  [Feedback, 'now'],
  [NextDays, 'next'],
  [News, 'now'],
  [ToDos, 'now'],
  [StudentMeetings, 'now'],
  [StaffMeetings, 'now'],
  [TodaysCalendar, 'next'],
]

/** On a wide screen, what comes next stands beside the rest. */
function UserDash() {
  if (!useDashboard()) return <Outline />
  if (SmallScreen.value) return cards.map(([Each], place) => <Each key={place} />)
  const column = (of: 'now' | 'next') => (
    <div class="grid grid-cols-1 gap-4">
      {cards.map(([Each, about], place) => about === of && <Each key={place} />)}
    </div>
  )
  return (
    <div class="@container">
      <div class="grid @2xl:grid-cols-2 grid-cols-1 items-start gap-4">
        {column('now')}
        {column('next')}
      </div>
    </div>
  )
}

/** Keeps up what the cards show; true once all of it is here, so that none comes late and moves the others. */
function useDashboard() {
  // Whoever is no employee has no part in anything that goes by employees.
  const { stdlistKey = [], empIdf = 'ZZZZZZZZZZZ' } = usrRole.value?.alist?.addInfo ?? {}
  const today = dayjs().startOf('day').toDate()
  return [
    useCalendars(),
    useSubscription('sklweb', state.sklweb),
    useSubscription('camplistopen'),
    useSubscription('ptmlistopen'),
    useSubscription('oneononeOpen', today, stdlistKey, empIdf),
    useSubscription('oneononeStaffOpen', today, empIdf),
    useSubscription('todolistdash', state.sklweb, empIdf, today),
  ].every(Boolean)
}

/** What will stand there. */
const Outline = () => (
  <div class="@container" role="status" aria-label="..Loading..">
    <div class="grid @2xl:grid-cols-2 gap-4">
      {Array.from({ length: 4 }, (_, card) => (
        <div key={card} class="skeleton h-48 rounded-box" />
      ))}
    </div>
  </div>
)
