import { call } from '../../core/connection.ts'
import { state } from '../../core/state.ts'
import { PlanReport } from './PlanReport.tsx'

export default function RepTabularSklClassPlan() {
  return (
    <PlanReport
      title="Class planner List (School)"
      label="Select Date Range for Report"
      list={(from, to) => call('repTabularSklClassPlanData', state.sklweb!, from, to)}
    />
  )
}
