import { classId, either, listOf, publication, school, unheeded } from '../args.ts'

export const publications = {
  /**
   * What the calendars show: events of the asker's school and of these classes, the periods of the classes, messages with
   * a day or a term, and the asker's own lessons.
   */
  eventsAll: publication([either(classId, listOf(classId))]),
  /** Tasks in which the asker has a part and that are not over. */
  todolistdash: publication([school, unheeded, unheeded]),
}
