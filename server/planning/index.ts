/*
 * Gathers the modules of planning into one list, so that an importer gets them together.
 */
import * as cards from './cards.ts'
import * as events from './events.ts'
import * as plans from './plans.ts'
import * as reminders from './reminders.ts'
import * as sheets from './sheets.ts'
import * as tasks from './tasks.ts'
import * as timetable from './timetable.ts'

export default [cards, events, plans, reminders, sheets, tasks, timetable]
