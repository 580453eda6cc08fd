import type { ColumnChart } from '../charts.ts'
import type { MedicalEvent } from './events.ts'
import type { CheckUp } from './records.ts'

export interface MedicalSummary {
  studentName?: string
  studentID?: string
  /** Whether there are charts: of height, weight and vision. */
  gshow?: boolean
  htc?: ColumnChart
  wtc?: ColumnChart
  vtc?: ColumnChart
  /** Whether there are observations, each with its date as people read it. */
  oshow?: boolean
  oth?: ({ odt: string } & Pick<CheckUp, 'dental' | 'aler' | 'drnote' | 'attachURL'>)[]
  /** Whether there are events. */
  mshow?: boolean
  med?: MedicalEvent[]
}
