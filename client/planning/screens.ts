/**
 * Gives the screen names of this folder their types, for two of them the type of the module. The
 * imports stand in type position, so they load nothing at run time.
 */
export interface Screens {
  clsEvent: typeof import('./clsEvent.tsx')
  schlEvent: typeof import('./schlEvent.tsx')
  clsOnlineMeet: 'to come'
  eventList: 'to come'
  eventListCls: 'to come'
  eventDetail: 'to come'
  clsTimetable: 'to come'
  timetableList: 'to come'
  timetableDetail: 'to come'
  eventMng: 'to come'
  eventMngOne: 'to come'
  schleventlist: 'to come'
  schleventlistOne: 'to come'
  schlonboardlist: 'to come'
  schlonboardlistOne: 'to come'
  schlemponboardlist: 'to come'
  schlemponboardlistOne: 'to come'
  clsPlan: 'to come'
  clsPlanT: 'to come'
  weeklyPlan: 'to come'
  todoList: 'to come'
  todoInfo: 'to come'
}
