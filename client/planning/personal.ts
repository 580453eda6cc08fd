import { today } from '../../contract/days.ts'
import { concerning, meantBy, namingChildren } from '../../contract/messages/addressees.ts'
import { subjectOf } from '../../contract/messages/wording.ts'
import { ownLists } from '../core/person/own.ts'
import { usrRole } from '../core/person/session.ts'
import { state } from '../core/person/state.ts'
import { Classyear, EventList, EventListT, Messages, Notifications, TeacherOther } from '../core/service/caches.ts'
import { useSubscription } from '../core/service/subscriptions.ts'
import { eventEntries, type Period, personalEntries, timetableEntries } from './feed.ts'

/** The schools, classes and groups whose events the signed-in person sees. */
const targets = () => [...new Set([...(ownLists()?.sId ?? []), ...(ownLists()?.classlistKey ?? [])])]

/** Keeps up what the person's calendars show. */
export const useCalendars = () => useSubscription('eventsAll', targets())

/** All that is dated and concerns the signed-in person, the own lessons in a colour of their own. */
export function ownEntries(shown: Period, lessonColour: string) {
  const role = usrRole.value
  if (!role) return []
  return personalEntries(
    {
      notices: Notifications.find(),
      messages: Messages.find(concerning(role)).map(message => ({
        ...message,
        msgSubject: namingChildren(role, subjectOf(message), meantBy(message)),
      })),
      lessons: TeacherOther.find({ type: 'timetable', teacherId: ownLists()?.empIdf }),
      events: EventList.find({
        eventSchool: state.school,
        eventType: { $ne: 'TimeTable' },
        eventFor: { $in: targets() },
      }).map(event => ({
        ...event,
        eventTitle: namingChildren(role, event.eventTitle, { classes: event.eventFor }),
      })),
    },
    shown,
    today(),
    lessonColour,
  )
}

/** What a class is taught, and the holidays on which it isn't. */
export function classTimetable(id: string, shown: Period, lookOf?: Parameters<typeof timetableEntries>[4]) {
  const holidays = EventList.find({ eventType: 'Holiday', eventFor: { $in: [state.school, id] } })
  const periods = EventListT.find({ eventFor: id })
  return [
    ...holidays.flatMap(event => eventEntries(event, shown)),
    ...timetableEntries(periods, Classyear.findOne(id), holidays, shown, lookOf),
  ]
}

/** For a calendar in which the holidays stand already. */
export const classLessons = (classes: readonly string[], shown: Period) =>
  classes.flatMap(id => classTimetable(id, shown)).filter(entry => entry.routine)

/** The person's classes that have a timetable. */
export const classesWithLessons = () => [
  ...new Set(EventListT.find({ eventFor: { $in: targets() } }, { sort: { eventFor: 1 } }).map(each => each.eventFor)),
]
