import { management, type Role } from '../access.ts'

/** Who keeps routes, stops, vehicles and devices. */
export const transportOffice: readonly Role[] = ['gpsadmin', ...management]

/** Who records that a child gets on or off, on the routes that they work with. */
export const crew: readonly Role[] = ['gpsadmin', 'driver', 'teacher']

/** Who sees a route's passengers, staff and reports. */
export const routeStaff: readonly Role[] = [...transportOffice, ...crew]
