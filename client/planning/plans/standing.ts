/*
 * Places plans in time: planWindow gives the dates to subscribe to, overallStatus the colour and
 * name of one plan on a given day.
 */
import dayjs from 'dayjs'
import type { Day } from '../../../contract/days.ts'
import { type PlanRow, periodOf } from '../../../contract/planning/plans.ts'

/** From when to when the weeks and the months around the present ones last. */
export function planWindow(now = dayjs()) {
  // A dayjs value is immutable, so each call starts from the same now. On 2028-02-09 the months
  // run from 1 January to the end of 31 March.
  const first = (unit: 'week' | 'month') => now.subtract(1, unit).startOf(unit).toDate()
  const last = (unit: 'week' | 'month') => now.add(1, unit).endOf(unit).toDate()
  // The pages spread this into their subscriptions, so the order is part of the contract with
  // them.
  return [first('week'), last('week'), first('month'), last('month')] as const
}

const running = {
  completed: { colour: 'green', name: 'Completed' },
  aheadOfPlan: { colour: 'lime', name: 'Ahead of Plan' },
  onTarget: { colour: 'yellow', name: 'On Target' },
  lagging: { colour: 'orange', name: 'Lagging' },
}

/** How a plan stands, all in all. */
export function overallStatus(plan: PlanRow, today: Day) {
  if (plan.status !== 'final') return { colour: 'blue', name: 'Draft' }
  const { from, to } = periodOf(plan)
  // Comes before progress is looked at: a plan marked completed ahead of its first day is still
  // 'Not begun'.
  if (today < from) return { colour: 'white', name: 'Not begun' }
  // The last day itself still counts as running. Afterwards only completed plans get past this
  // line.
  if (today > to && plan.progress !== 'completed') return { colour: 'red', name: 'Not completed' }
  return plan.progress ? running[plan.progress] : { colour: 'red', name: 'No update' }
}
