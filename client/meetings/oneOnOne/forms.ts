import { meetingProblem, startProblem } from '../../../contract/meetings/oneOnOne.ts'

/** When, how and where. */
export const appointment = ['startDtTime', 'endDtTime', 'meetInfo', 'meetingURL'] as const

/** What the dialogs that set a meeting up have in common. */
export const setUp = {
  title: 'Setup Meeting',
  stays: true,
  done: 'Noted. ',
  precheck: startProblem,
  refuse: meetingProblem,
}
