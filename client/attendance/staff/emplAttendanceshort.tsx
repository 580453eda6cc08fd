// Beside the school's home it is the same page, which fits itself to its room.
export { default } from './emplAttendancelong.tsx'
