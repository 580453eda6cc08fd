import { admin, staff } from '../../contract/access.ts'
import { fromPath, page, pair, panel, type Route } from '../core/navigation/route.ts'
import { allowed } from '../core/person/session.ts'

/** The list of events that the person keeps: the school's, or that of the class in context. */
export const eventsAddress = () => (allowed(['admin']) ? '/eventmgmt' : '/eventmgmtcls')

export const routes: Route[] = [
  pair('/futureevents', { left: 'schlHome', screen: 'schlEvent', otherwise: 'home' }),
  pair('/clsEvent', { left: 'clsHome', screen: 'clsEvent', feature: 'classEvents' }),
  pair('/clsvconf', { left: 'clsHome', screen: 'clsOnlineMeet' }),
  panel('/eventmgmt', { screen: 'eventList', who: admin, set: { eventone: undefined } }),
  panel('/eventmgmtcls', { screen: 'eventListCls', who: staff, needs: 'class', set: { eventone: undefined } }),
  panel('/eventmgmtone', { screen: 'eventDetail', who: staff, chosenIn: ['eventone', eventsAddress] }),

  pair('/clsTimetable', { left: 'clsHome', screen: 'clsTimetable', feature: 'timetable' }),
  page('/timetablemgmt', { screen: 'timetableList', who: staff, needs: 'class', otherwise: 'refused' }),
  page('/timetablemgmtone/:_id', {
    screen: 'timetableDetail',
    who: staff,
    needs: 'class',
    otherwise: 'refused',
    set: fromPath('eventone'),
  }),

  panel('/eventmng', { screen: 'eventMng', who: admin }),
  panel('/eventmngone', { screen: 'eventMngOne', who: admin, chosenIn: ['ssele', '/eventmng'] }),
  pair('/schleventlist', { left: 'schlHome', screen: 'schleventlist' }),
  pair('/showschleventlistone', { left: 'schlHome', screen: 'schleventlistOne' }),
  pair('/schlonboardlist', { left: 'schlHome', screen: 'schlonboardlist' }),
  pair('/showschlonboardlistone', { left: 'schlHome', screen: 'schlonboardlistOne' }),
  pair('/schlemponboardlist', { left: 'schlHome', screen: 'schlemponboardlist', who: staff }),
  pair('/showschlemponboardlistone', { left: 'schlHome', screen: 'schlemponboardlistOne', who: staff }),

  pair('/clsplanner', { left: 'clsHome', screen: 'clsPlan' }),
  pair('/clsplannerMain', { left: 'schlHome', screen: 'clsPlan', needs: 'class' }),
  page('/classPlanner', { screen: 'clsPlanT', who: staff, needs: 'class' }),
  pair('/weeklyplanner', { left: 'staffHome', screen: 'weeklyPlan', who: staff }),
  pair('/weeklyplannerMain', { left: 'schlHome', screen: 'weeklyPlan', who: staff, needs: 'employee' }),
  pair('/todolist', { left: 'schlHome', screen: 'todoList', who: staff }),
]
