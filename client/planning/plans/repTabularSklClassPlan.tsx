/*
 * The same report for the whole school; without about, PlanReport shows no class menu.
 */
import { state } from '../../core/person/state.ts'
import { call } from '../../core/service/connection.ts'
import { PlanReport } from './PlanReport.tsx'

export default function RepTabularSklClassPlan() {
  return (
    <PlanReport
      title="Class planner List (School)"
      label="Select Date Range for Report"
      list={({ from, to }) => call('repTabularSklClassPlanData', state.school!, from, to)}
    />
  )
}
