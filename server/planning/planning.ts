import { canAccessClass, management, may } from '../../contract/access.ts'
import { dateOf, momentOn, todayAnywhere } from '../../contract/days.ts'
import { concerning } from '../../contract/messages/addressees.ts'
import { openTasks } from '../../contract/planning/openTasks.ts'
import { signedIn } from '../core/access.ts'
import type { Publishers } from '../core/live.ts'

export const publications: Publishers = {
  eventsAll: signedIn(({ asker }, targets) => {
    const { role, roles } = asker
    if (!role) return []
    const classes = [targets].flat().filter(id => may(roles, management) || canAccessClass(role, id))
    const { earliest } = todayAnywhere()
    const isAhead = { $or: [{ targetDate: { $gte: dateOf(earliest) } }, { validTo: { $gte: momentOn(earliest) } }] }
    return [
      { cache: 'EventList', selector: { eventFor: { $in: [role.schoolId, ...classes] } } },
      { cache: 'EventListT', selector: { eventFor: { $in: classes } } },
      { cache: 'Messages', selector: { $and: [concerning(role), { parent: null }, isAhead] } },
      { cache: 'TeacherOther', selector: { type: 'timetable', teacherId: role.alist?.addInfo?.empIdf ?? '' } },
    ]
  }),

  todolistdash: signedIn(({ asker }) => [{ cache: 'ToDo', selector: openTasks(asker.role?.alist?.addInfo) }]),
}
