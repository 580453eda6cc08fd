import { RoleRecords } from '../../contract/accounts/kinds.ts'
import type { Classyear } from '../../contract/classes/classyear.ts'
import { Classes } from '../../contract/classes/kinds.ts'
import { rebuildRoleList } from '../accounts/roleLists.ts'
import type { Records } from '../core/records/records.ts'

const driversOf = (route: Classyear | undefined) => (route?.status && route.busDriver) || []

/** A driver's account names one route. When the office gives the driver another, or takes that one away, it follows. */
export function followDrivers(store: Records, route: Classyear | undefined, before: Classyear | undefined) {
  const [now, earlier] = [driversOf(route), driversOf(before)]
  const { _id, schoolID } = (route ?? before)!
  for (const employeeId of [...now, ...earlier].filter(each => now.includes(each) !== earlier.includes(each))) {
    const driven = store.find(Classes, { schoolID, status: true, busDriver: employeeId }).map(each => each._id)
    for (const role of store.find(RoleRecords, { schoolId: schoolID, driver: true, employeeId })) {
      const isGiven = now.includes(employeeId)
      if (isGiven ? driven.includes(role.driverOf ?? '') : role.driverOf !== _id) continue
      const driverOf = isGiven ? _id : driven[0]
      rebuildRoleList(
        store,
        store.update(RoleRecords, role._id, driverOf ? { set: { driverOf } } : { unset: ['driverOf'] }),
      )
    }
  }
}
