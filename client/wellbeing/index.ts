export { openCheckIn } from './dailyCheckIn.ts'
