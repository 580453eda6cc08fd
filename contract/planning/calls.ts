import type { RoleList } from '../accounts/user.ts'
import type { Selector } from '../query.ts'

export interface PlanningPublications {
  /**
   * What the calendars show: events of the asker's school and of these classes, the periods of the classes, messages with
   * a day or a term, and the asker's own lessons.
   */
  eventsAll(targets: string | string[]): void
  /** Tasks in which the asker has a part and that are not over. */
  todolistdash(school: string, employee: string, now: Date): void
}

/** Tasks in which an employee has a part and that are not over. */
export const openTasks = ({ empIdf = '' }: RoleList = {}): Selector => ({
  status: { $nin: ['Completed', 'Abandoned', 'Archive'] },
  $or: ['creationId', 'primaryId', 'teamIds', 'infoIds'].map(part => ({ [part]: empIdf })),
})
