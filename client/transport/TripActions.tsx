/*
 * Offers buttons that report a bus trip's start, its end or a free message. Each press first asks
 * its questions and builds a notice from the route, then the notice goes to the same service
 * method, gpsNotifications. The status tells the three kinds apart: 'start', 'stop' or 'msg'.
 */
import dayjs from 'dayjs'
import advancedFormat from 'dayjs/plugin/advancedFormat'
import { Flag, MessageSquare, Play } from 'lucide-preact'
import type { Classyear } from '../../contract/classes/classyear.ts'
import { call } from '../core/service/connection.ts'
import { asking } from '../core/work/actions.ts'
import { ActionButton } from '../kit/ActionButton.tsx'

dayjs.extend(advancedFormat)

/** A notice bears the time of the press, however long its questions take. */
function noticeNow<Status>({ _id, schoolID }: Classyear, status: Status) {
  // One moment serves both fields, so the readable text can't differ from the date. The 'Do' in
  // the format, which gives '1st' or '2nd', needs the advancedFormat plugin extended above.
  const date = new Date()
  return { _id, schoolID: schoolID!, status, date, msgdt: dayjs(date).format('h:mm a, dddd, MMMM Do YYYY') }
}

/**
 * The const assertion keeps 'start' and 'stop' as literal types, which then carry through to the
 * notice's status.
 */
const trips = [
  { status: 'start', label: 'Start Trip', icon: Play, title: 'Bus starting..', time: 'start time' },
  { status: 'stop', label: 'End Trip', icon: Flag, title: 'Bus reached school..', time: 'reached time' },
] as const

async function askTrip(route: Classyear, { status, title, time }: (typeof trips)[number]) {
  // Taken before the question opens, so a press at 8:00 answered at 8:03 still reports 8:00.
  const notice = noticeNow(route, status)
  const choices = [
    { value: '1', label: `Record ${time}` },
    { value: '2', label: `Notify and record ${time}` },
  ] as const
  const type = await asking.radio(title, choices, { missing: 'You need to select something!' })()
  // Without an answer the empty value is passed on instead of a notice.
  return type && { ...notice, type }
}

async function askMessage(route: Classyear) {
  const notice = noticeNow(route, 'msg' as const)
  if (!(await asking.sure('Do you want to send message..may be about delay', 'Yes', 'Send message?')())) return
  const message = await asking.text('Enter a Message!', {
    text: 'send a note:',
    type: 'textarea',
    placeholder: 'send this note',
  })()
  // An empty message counts as none, even after the sender has confirmed.
  return message ? { ...notice, message } : undefined
}

/** What a fleet manager records of a trip, and tells its families. */
export const TripActions = ({ of }: { of: Classyear }) => (
  <div class="mt-1 flex flex-wrap gap-1.5">
    {trips.map(trip => (
      <ActionButton
        key={trip.status}
        look="soft"
        class="grow px-2"
        label={trip.label}
        icon={trip.icon}
        ask={() => askTrip(of, trip)}
        run={notice => call('gpsNotifications', notice)}
        done={result => ['Okay!', `Okay. ${result}`]}
      />
    ))}
    <ActionButton
      look="soft"
      class="grow px-2"
      label="Msg"
      icon={MessageSquare}
      ask={() => askMessage(of)}
      run={notice => call('gpsNotifications', notice)}
      done={result => ['Done!', `Okay. ${result}`]}
    />
  </div>
)
