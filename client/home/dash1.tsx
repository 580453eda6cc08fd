import { LayoutDashboard } from 'lucide-preact'
import type { ComponentChildren } from 'preact'
import { admin } from '../../contract/access.ts'
import { momentOn, today } from '../../contract/days.ts'
import { SmallScreen } from '../core/navigation/route.ts'
import { ownLists } from '../core/person/own.ts'
import { allowed } from '../core/person/session.ts'
import { state } from '../core/person/state.ts'
import { useSubscription } from '../core/service/subscriptions.ts'
import { _ } from '../core/texts/index.ts'
import { Page } from '../kit/Page.tsx'
import { Arrived, Missing } from '../kit/states.tsx'
import { Tabs } from '../kit/Tabs.tsx'
import { Thoughts } from '../kit/Thoughts.tsx'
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
  ToldMeeting,
} from './DashboardCards.tsx'

/** What a person has to look at now. */
export default function Dash1() {
  return (
    <Page title={_('schlHomeTile_3', 'Dashboard')} icon={LayoutDashboard}>
      {/* On a wide screen the home beside it shows them already. */}
      {SmallScreen.value && <Thoughts between=" , " />}
      {allowed(admin) ? (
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

type Need = keyof ReturnType<typeof useDashboard>

interface DashboardCard {
  Card: () => ComponentChildren
  /** What it shows; none where that comes with the sign-in. */
  needs?: Need
  /** It is there on every day, so it has its outline from the start. The others show when they have something. */
  always?: boolean
  /** About what comes next: on a wide screen it stands beside the rest. */
  beside?: boolean
}

/** In the order in which a phone shows them. */
const cards: DashboardCard[] = [
  { Card: Hello },
  { Card: Campaigns, needs: 'campaigns' },
  { Card: Feedback, needs: 'feedback' },
  { Card: NextDays, needs: 'calendars', always: true, beside: true },
  { Card: News, needs: 'school', always: true },
  { Card: ToDos, needs: 'tasks' },
  { Card: StudentMeetings, needs: 'studentMeetings' },
  { Card: StaffMeetings, needs: 'staffMeetings' },
  { Card: TodaysCalendar, needs: 'calendars', always: true, beside: true },
]

/** Each card shows as soon as what it needs is here, whatever the others wait for. */
function UserDash() {
  const asked = useDashboard()
  const drawn = ({ Card, needs, always }: DashboardCard, index: number) => {
    const of = needs && asked[needs]
    if (!of || !(of.error || (always && of.busy))) return <Card key={index} />
    return (
      <div key={index} class="card-box">
        <Missing of={of} />
      </div>
    )
  }
  const column = (beside: boolean) => (
    <div class="grid grid-cols-1 gap-4">
      {cards.map((card, index) => !!card.beside === beside && drawn(card, index))}
    </div>
  )
  return (
    <>
      {state.record && (
        <Arrived of={[asked.studentMeetings, asked.staffMeetings]}>
          <ToldMeeting />
        </Arrived>
      )}
      {SmallScreen.value ? (
        cards.map(drawn)
      ) : (
        <div class="@container">
          <div class="grid @2xl:grid-cols-2 grid-cols-1 items-start gap-4">
            {column(false)}
            {column(true)}
          </div>
        </div>
      )}
    </>
  )
}

/** Keeps up what the cards show. */
function useDashboard() {
  // Whoever is no employee has no part in anything that goes by employees.
  const { stdlistKey = [], empIdf = 'ZZZZZZZZZZZ' } = ownLists() ?? {}
  const midnight = momentOn(today())
  return {
    calendars: useCalendars(),
    school: useSubscription('sklweb', state.school),
    campaigns: useSubscription('camplistopen'),
    feedback: useSubscription('ptmlistopen'),
    studentMeetings: useSubscription('oneononeOpen', midnight, stdlistKey, empIdf),
    staffMeetings: useSubscription('oneononeStaffOpen', midnight, empIdf),
    tasks: useSubscription('todolistdash', state.school, empIdf, midnight),
  }
}
