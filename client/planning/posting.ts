/** What the forms of events and of timetables say. */
export const posting = {
  done: 'Event has been posted',
  failed: 'Some problem with Data entered or System ',
  reset: 'Reset Event',
  wide: true,
  stays: true,
}
