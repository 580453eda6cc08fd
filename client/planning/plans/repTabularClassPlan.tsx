/*
 * Report on the plans of the class in context: school and class come from the state, the bounds
 * from the period chosen in PlanReport.
 */
import { state } from '../../core/person/state.ts'
import { formatcls } from '../../core/school/helpers.ts'
import { call } from '../../core/service/connection.ts'
import { PlanReport } from './PlanReport.tsx'

export default function RepTabularClassPlan() {
  return (
    <PlanReport
      title="Class planner List"
      about={formatcls(state.class)}
      label="Class planner list"
      list={({ from, to }) => call('repTabularClassPlanData', state.school!, state.class, from, to)}
    />
  )
}
