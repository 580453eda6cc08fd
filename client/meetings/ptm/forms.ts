import { periodProblem } from '../../../contract/meetings/period.ts'
import { PtmSchema } from '../../../contract/meetings/ptm.ts'

export const posted = { done: ['success', 'Record has been posted'] } as const

/** What the forms that create and change a meeting have in common. */
export const meetingForm = { schema: PtmSchema, refuse: periodProblem, ...posted }
