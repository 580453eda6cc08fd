/*
 * Chooses which live records of events, messages and to-dos a signed-in user receives. Each
 * publication builds its selectors from the asker's role, and class ids sent by the client pass a
 * permission filter before they reach a query.
 */
import { canAccessClass, management, may } from '../../contract/access.ts'
import { dateOf, momentOn, todayAnywhere } from '../../contract/days.ts'
import { concerning } from '../../contract/messages/addressees.ts'
import { openTasks } from '../../contract/planning/openTasks.ts'
import { signedIn } from '../core/access.ts'
import { type Publishers, records } from '../core/live.ts'

export const publications: Publishers = {
  eventsAll: signedIn(({ asker }, targets) => {
    const { role, roles } = asker
    if (!role) return []
    // A single id and an array of ids both work here. Ids the asker may not open are dropped
    // without an error, so the remaining classes still publish.
    const classes = [targets].flat().filter(id => may(roles, management) || canAccessClass(role, id))
    const { earliest } = todayAnywhere()
    const isAhead = { $or: [{ targetDate: { $gte: dateOf(earliest) } }, { validTo: { $gte: momentOn(earliest) } }] }
    return [
      records('EventList', { eventFor: { $in: [role.schoolId, ...classes] } }),
      records('EventListT', { eventFor: { $in: classes } }),
      records('Messages', { $and: [concerning(role), { parent: null }, isAhead] }),
      records('TeacherOther', { type: 'timetable', teacherId: role.alist?.addInfo?.empIdf ?? '' }),
    ]
  }),

  todolistdash: signedIn(({ asker }) => [records('ToDo', openTasks(asker.role?.alist?.addInfo))]),
}
