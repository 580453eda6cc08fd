import type { DatasetChart } from '../charts.ts'
import { list, type RecordOf, record, required, text } from '../fields.ts'

export interface NamedChart {
  chartid: string
  data: DatasetChart
}

/** One table of a report card, held against the class. */
export interface Analysis {
  label: string
  charts: NamedChart
  /** For the screen: the subjects along the top. */
  labela: string[]
  table: { label: string; data: (string | number)[] }[]
  /** For paper: a line for each subject. */
  table1: [subject: string, student: number, max: number, min: number][]
}

export interface ClassStanding {
  barp: NamedChart[]
  bar: NamedChart[]
  radar?: Analysis[]
  teacherComment?: string
  pComment?: string
}

export type ClassAnalyticsChoices = Record<
  'class1' | 'subject' | 'term' | 'reference' | 'year',
  { label: string; value: string }[]
>

const several = (label: string, min = 0) => list(text(), label, { input: 'search', min, max: 500 })

/** Where nothing is chosen, everything counts. */
export const AnalysisRequest = record({
  class1: required(several('Class', 1)),
  subject: several('Subject'),
  term: several('Term'),
  reference: several('Reference'),
  currYear: several('Year'),
})
export type AnalysisRequest = RecordOf<typeof AnalysisRequest>

export interface ClassAnalytics {
  charts: NamedChart[]
  /** The toppers: a line for each class, and in it a cell for each heading of `label`. */
  table: { label: string; data: string[][] }[]
  label: string[]
}
