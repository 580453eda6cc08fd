/*
 * Checks overallStatus and periodsAway side by side on the days where their answers change, for a
 * weekly and a monthly plan.
 */
import { expect, test } from 'vitest'
import { dateOf } from '../../../contract/days.ts'
import { type PlanRow, periodsAway } from '../../../contract/planning/plans.ts'
import { overallStatus } from './standing.ts'

const week: PlanRow = { subject: 'ALL', status: 'final', planType: 'Weekly', startMonday: dateOf('2028-02-07') }
const month: PlanRow = { subject: 'ALL', status: 'final', planType: 'Monthly', startMonth: dateOf('2028-02-01') }

// The two turn on different days. The week counts as present from Sunday the 6th but begins on
// Monday the 7th; both end after Saturday the 12th. The last row shows that a status other than
// final outweighs even completed progress.
test.each<[PlanRow, string, colour: string, away: number]>([
  [{ ...week, progress: 'completed' }, '2028-02-05', 'white', 1],
  [week, '2028-02-06', 'white', 0],
  [week, '2028-02-07', 'red', 0],
  [{ ...week, progress: 'aheadOfPlan' }, '2028-02-07', 'lime', 0],
  [{ ...week, progress: 'onTarget' }, '2028-02-12', 'yellow', 0],
  [{ ...week, progress: 'onTarget' }, '2028-02-13', 'red', -1],
  [{ ...week, progress: 'completed' }, '2028-02-13', 'green', -1],
  [month, '2027-12-31', 'white', 2],
  [{ ...month, progress: 'lagging' }, '2028-02-29', 'orange', 0],
  [{ ...month, progress: 'lagging' }, '2028-03-01', 'red', -1],
  [{ ...month, status: 'notStarted', progress: 'completed' }, '2028-03-01', 'blue', -1],
])('%j on %s is %s, and %i periods away', (plan, today, colour, away) => {
  expect([overallStatus(plan, today).colour, periodsAway(plan, today)]).toEqual([colour, away])
})
