import { day, required } from '../fields.ts'

/** The first and the last day of a campaign or a meeting. */
export const period = { startDate: required(day('Start Date')), endDate: required(day('End Date')) }

export const periodProblem = ({ startDate, endDate }: Record<keyof typeof period, { getTime(): number }>) =>
  endDate.getTime() < startDate.getTime() ? { endDate: 'End Date cannot be before Start Date' } : undefined
