/*
 * Ties the addresses for events, timetables, planners and tasks to names of screens, and states
 * for each who may open it and what it is about. The list is built once, when the module loads,
 * while the rights of the person are looked up later through `eventsAddress`. The screen names are
 * keys of `Screens` in this folder, so a new route needs its name there too.
 */
import { admin, staff } from '../../contract/access.ts'
import { page, pair, type Route } from '../core/navigation/route.ts'
import { allowed } from '../core/person/session.ts'

/** The list of events that the person keeps: the school's, or that of the class in context. */
const eventsAddress = () => (allowed(['admin']) ? '/eventmgmt' : '/eventmgmtcls')

/**
 * `chosenIn` names the list in which the record of a detail page is chosen. For `/eventmgmtone` it
 * gets the function itself, not its result: an admin is led to `/eventmgmt`, other staff to
 * `/eventmgmtcls`, and that is not known yet when this array is built. `clsPlan` and `weeklyPlan`
 * each serve two addresses, so a change to one of these screens shows in both places.
 */
export const routes: Route[] = [
  pair('/futureevents', { left: 'schlHome', screen: 'schlEvent', otherwise: 'home' }),
  pair('/clsEvent', { left: 'clsHome', screen: 'clsEvent', feature: 'classEvents' }),
  pair('/clsvconf', { left: 'clsHome', screen: 'clsOnlineMeet' }),
  page('/eventmgmt', { screen: 'eventList', who: admin }),
  page('/eventmgmtcls', { about: 'class', screen: 'eventListCls', who: staff }),
  page('/eventmgmtone', { perhaps: 'class', screen: 'eventDetail', who: staff, chosenIn: eventsAddress }),

  pair('/clsTimetable', { left: 'clsHome', screen: 'clsTimetable', feature: 'timetable' }),
  page('/timetablemgmt', { about: 'class', screen: 'timetableList', who: staff, otherwise: 'refused' }),
  page('/timetablemgmtone/:record', {
    about: 'class',
    screen: 'timetableDetail',
    who: staff,
    otherwise: 'refused',
    chosenIn: '/timetablemgmt',
  }),

  page('/eventmng', { screen: 'eventMng', who: admin }),
  page('/eventmngone', { screen: 'eventMngOne', who: admin, chosenIn: '/eventmng' }),
  pair('/schleventlist', { left: 'schlHome', screen: 'schleventlist' }),
  pair('/showschleventlistone', { left: 'schlHome', screen: 'schleventlistOne', chosenIn: '/schleventlist' }),
  pair('/schlonboardlist', { left: 'schlHome', screen: 'schlonboardlist' }),
  pair('/showschlonboardlistone', { left: 'schlHome', screen: 'schlonboardlistOne', chosenIn: '/schlonboardlist' }),
  pair('/schlemponboardlist', { left: 'schlHome', screen: 'schlemponboardlist', who: staff }),
  pair('/showschlemponboardlistone', {
    left: 'schlHome',
    screen: 'schlemponboardlistOne',
    who: staff,
    chosenIn: '/schlemponboardlist',
  }),

  pair('/clsplanner', { left: 'clsHome', screen: 'clsPlan' }),
  pair('/clsplannerMain', { about: 'class', left: 'schlHome', screen: 'clsPlan' }),
  page('/classPlanner', { about: 'class', screen: 'clsPlanT', who: staff }),
  pair('/weeklyplanner', { left: 'staffHome', screen: 'weeklyPlan', who: staff }),
  pair('/weeklyplannerMain', { about: 'employee', left: 'schlHome', screen: 'weeklyPlan', who: staff }),
  pair('/todolist', { perhaps: 'record', left: 'schlHome', screen: 'todoList', who: staff }),
]
