import type { ClassAnalytics } from '../../../contract/results/analytics.ts'
import { groundLData } from '../../core/service/deviceStore.ts'

const type = 'clsanalytics'

/** The device keeps one analysis, the last. */
export const keepAnalysis = ({ charts, table, label }: ClassAnalytics) =>
  groundLData.replace({ type }, { type, data: charts, table, label })

export function lastAnalysis(): ClassAnalytics | undefined {
  const kept = groundLData.findOne({ type })
  return kept && { charts: kept.data, table: kept.table, label: kept.label }
}
