import { call } from '../../core/connection.ts'
import { formatcls } from '../../core/helpers.ts'
import { state } from '../../core/state.ts'
import { PlanReport } from './PlanReport.tsx'

export default function RepTabularClassPlan() {
  return (
    <PlanReport
      title="Class planner List"
      about={formatcls(state.class)}
      label="Class planner list"
      list={(from, to) => call('repTabularClassPlanData', state.sklweb!, state.class, from, to)}
    />
  )
}
