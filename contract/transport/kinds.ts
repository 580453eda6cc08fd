export { BusStops } from './busStops.ts'
export { PickUpPersons } from './pickUps.ts'
