import { periodProblem } from '../../../contract/meetings/period.ts'
import { PtmSchema } from '../../../contract/meetings/ptm.ts'
import { saying } from '../said.ts'

export const posted = saying(['success', 'Record has been posted'])

/** What the forms that create and change a meeting have in common. */
export const meetingForm = { schema: PtmSchema, refuse: periodProblem, ...posted }
