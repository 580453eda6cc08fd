/*
 * Keeps the accounts of drivers and the knowledge of the transport office in step with the routes.
 * A change of a route goes through followDrivers, which compares the drivers before and after,
 * corrects the role records of those who came or went, and has the office told when nobody is
 * left. A driver's leave takes a path of its own, and reaches holders of the same office role.
 */
import { RoleRecords } from '../../contract/accounts/kinds.ts'
import type { TeacherLeaveRequest } from '../../contract/attendance/staffLeave.ts'
import type { Classyear } from '../../contract/classes/classyear.ts'
import { Classes } from '../../contract/classes/kinds.ts'
import { Employees } from '../../contract/people/kinds.ts'
import { Schools } from '../../contract/setup/kinds.ts'
import { rebuildRoleList } from '../accounts/roleLists.ts'
import { daysOfLeave } from '../attendance/days.ts'
import { holdersOf, notify } from '../core/outgoing/notify.ts'
import { takeBackNews } from '../core/outgoing/told.ts'
import type { Records } from '../core/records/records.ts'
import type { Context } from '../core/rights/access.ts'
import { titleOf } from './access.ts'

/** By the numbers that they have in the school. */
const numbersOfDrivers = (route: Classyear | undefined) => (route?.status && route.busDriver) || []

/** A driver's account names one route. When the office gives the driver another, or takes that one away, it follows. */
export function followDrivers(context: Context, route: Classyear | undefined, before: Classyear | undefined) {
  const { everything: store } = context
  // A route that is stopped counts as having no drivers, so stopping it releases them all.
  const [now, earlier] = [numbersOfDrivers(route), numbersOfDrivers(before)]
  // Only the step between none and some matters: from two drivers to one, the office hears
  // nothing.
  if (route && !now.length !== !earlier.length) tellOfDriverless(context, route)
  const { _id, schoolID = '' } = (route ?? before)!
  // Those who stand in just one of the lists: from 7, 8 to 8, 9 these are 9, who comes, and 7, who
  // goes.
  for (const employeeId of [...now, ...earlier].filter(each => now.includes(each) !== earlier.includes(each))) {
    const driven = store.find(Classes, { schoolID, status: true, busDriver: employeeId }).map(each => each._id)
    for (const role of store.find(RoleRecords, { schoolId: schoolID, driver: true, employeeId })) {
      const isGiven = now.includes(employeeId)
      // Who gets a second route keeps the one that the account names, as long as he drives it. Who
      // loses a route that the account doesn't name needs no change.
      if (isGiven ? driven.includes(role.driverOf ?? '') : role.driverOf !== _id) continue
      // After a loss the account moves on to another running route of his, or names none.
      const driverOf = isGiven ? _id : driven[0]
      rebuildRoleList(
        store,
        store.update(RoleRecords, role._id, driverOf ? { set: { driverOf } } : { unset: ['driverOf'] }),
      )
    }
  }
}

/** The office finds somebody for a route that has lost its last driver. The next year's are still being planned. */
function tellOfDriverless({ everything: store, asker }: Context, route: Classyear) {
  const { _id: id, schoolID: schoolId = '', status, busDriver, year = '' } = route
  // This comes before the return, as a route that has a driver again needs the old news gone and
  // no new one.
  takeBackNews(store, id)
  if (!status || busDriver?.length || year > store.need(Schools, schoolId).currYear!) return
  const office = holdersOf(store, schoolId, ['gpsadmin'])
  const text = `Nobody drives ${titleOf(route)} any more.`
  notify(store, office, { schoolId, text, about: { cache: Classes.cache, id }, but: [asker.userId] })
}

/** The office finds somebody else for those days, or need not any more. */
export function tellOfDriversLeave(
  store: Records,
  leave: TeacherLeaveRequest,
  before: TeacherLeaveRequest | undefined,
) {
  const { schoolId, teacherId, teacher, status } = leave
  // Only a step into or out of approval counts: from approved to anything else is told, from one
  // unapproved status to another isn't.
  if (status === before?.status || ![status, before?.status].includes('approved')) return
  const busDriver = store.get(Employees, teacherId)?.teacherID ?? ''
  const routes = store.find(Classes, { schoolID: schoolId, typeOfClass: 'BusRoute', status: true, busDriver })
  const text = `The leave of ${teacher}, who drives ${[...new Set(routes.map(titleOf))].join(', ')}, has been ${status}: ${daysOfLeave(leave)}`
  if (routes.length) notify(store, holdersOf(store, schoolId, ['gpsadmin']), { schoolId, text })
}
