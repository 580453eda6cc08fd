import {
  answers,
  classId,
  day,
  either,
  form,
  method,
  moment,
  object,
  oneOf,
  optional,
  publication,
  school,
  studentId,
  text,
  textUpTo,
  unheeded,
  was,
  wasOn,
} from '../args.ts'
import { GpsDeviceSchema, VehicleSchema } from './fleet.ts'
import { PickR, type RouteRow, type SchoolRow, UsualWay } from './pickUps.ts'
import { type NearStop, NewRoute, type PassengerState } from './routes.ts'
import type { TripTime } from './trips.ts'

const tripNotice = object({
  _id: classId,
  schoolID: school,
  status: oneOf('start', 'stop', 'msg'),
  /** When the button was pressed. */
  date: moment,
  msgdt: optional(unheeded),
  /** "1" records the time, "2" also tells the families. */
  type: optional(oneOf('1', '2')),
  message: optional(textUpTo(1000)),
})

const answer = optional(oneOf('Yes', 'No'))
const healthCheck = object({ maskChk: answer, tempF: optional(text), healthChk: answer, comm: optional(text) })

export const methods = {
  insBusRoute: method([form(NewRoute)]),
  insertVehicle: method([form(VehicleSchema)]),
  insertGpsDevice: method([form(GpsDeviceSchema)]),
  /** Takes the passengers' homes anew from their own records. */
  refreshCoord: method([classId]),
  /** The stops near a place, the nearest first. */
  gpsSearch: method([object({ schoolID: school, location: optional(text) })], answers<NearStop[]>()),

  /** Answers what was done, in words. */
  gpsNotifications: method([tripNotice], answers<string>()),
  /** These have the devices asked where they are: one by its IMEI, or all. The states come by subscription. */
  gpsUpdDeviceStatus: method([school, text]),
  gpsUpdAllDeviceStatus: method([school]),

  /** Whether the passengers are in school on that day. */
  gpsStd: method([classId, day], answers<PassengerState[]>()),
  /**
   * "pick" and "drop" record on a route, "pick1" and "drop1" in a class, how or with whom a student came or went; a health
   * check goes with "pick", a comment with those of a class. "change" and "delete" take the id of a pick-up person first;
   * "change" turns over whether that person is active.
   */
  pickChg: method([
    text,
    school,
    studentId,
    oneOf('pick', 'drop', 'pick1', 'drop1', 'change', 'delete'),
    moment,
    either(classId, object({})),
    optional(either(text, healthCheck)),
    wasOn,
  ]),
  /** What the asker has recorded with this press of `pickChg` has not happened, whether it has arrived or is still on its way. */
  pickBack: method([school, text]),
  /** Adds a pick-up person, who is active at once. */
  pickR1: method([form(PickR)]),
  /** Without a type, the students no longer have one. */
  insertTransToStudentInClass: method([form(UsualWay), was]),

  pickAndDrop: method([school, day, day, classId], answers<{ pickres: RouteRow[] }>()),
  startandEnd: method([school, day, day, classId], answers<{ startandEndres: TripTime[] }>()),
  gpsReport1Excel: method(
    [object({ schoolId: school, startDate: day, endDate: day })],
    answers<{ r1: TripTime[]; r2: SchoolRow[] }>(),
  ),
}

export const publications = {
  /** The school's routes, with their drivers' names and phone positions. */
  gpsAll: publication([optional(unheeded)]),
  /** One route, its device's state and its drivers' phone positions. */
  gpsc: publication([classId]),
  /** Devices with their states, and vehicles. */
  gpsDevices: publication([school]),
  gpsDeviceList: publication([school]),
  /** A student's pick-up persons. */
  studentotherP: publication([studentId]),
  /** The same for all on the list of a class or a route. */
  clsPickPersons: publication([classId]),
  /** How a student has come and gone lately. */
  pickcsr: publication([studentId]),
  /** How the students of a class came and went on a day, by bus too. */
  clspickdrop: publication([classId, day]),
}
