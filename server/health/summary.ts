/*
 * Answers with one student's health at a glance: charts, findings and events. `patientOf` first
 * decides whether the asker may have the history at all, then `seen` goes over each record, and
 * whatever it withholds enters neither the charts nor the lists.
 */
import { formatDay } from '../../contract/days.ts'
import { CheckUps, MedicalEvents } from '../../contract/health/kinds.ts'
import type { CheckUp } from '../../contract/health/records.ts'
import { columnChart } from '../core/outgoing/charts.ts'
import { keeping } from '../core/records/fieldLists.ts'
import { type Handlers, signedIn } from '../core/rights/access.ts'
import { seen } from '../core/rights/reads.ts'
import { patientOf } from './patients.ts'

type Measure = 'hgt' | 'wgt' | 'visionL' | 'visionR'

/** A line for each measure, over the days on which any of them was taken. */
function trend(checkUps: CheckUp[], title: string, lines: Record<string, Measure>) {
  // Check-ups without any figure for this chart would only add empty days.
  const measured = checkUps.filter(each => Object.values(lines).some(field => each[field] !== undefined))
  if (!measured.length) return undefined
  const figures = (field: Measure) => {
    const byDay = new Map<string, number | undefined>()
    for (const { observationDate, [field]: figure } of measured) {
      const day = formatDay(observationDate)
      // The latest figure of a day wins, but a check-up without one keeps the earlier. After 1.2
      // and then nothing, the day still has 1.2.
      byDay.set(day, figure ?? byDay.get(day))
    }
    return byDay
  }
  // Every series has the same days in the same order, as a day is entered even without a figure.
  // That keeps the points of both eyes aligned.
  const series = Object.entries(lines).map(([name, field]) => [name, figures(field)] as const)
  return columnChart('line', Object.fromEntries(series), { title })
}

const observed = keeping(['dental', 'aler', 'drnote', 'attachURL'])

export const methods: Handlers = {
  rep1: signedIn((context, id) => {
    const { _id, studentName, studentID } = patientOf(context, id)
    const checkUps = context.store
      .find(CheckUps, { studentID: _id }, { sort: { observationDate: 1, creationDate: 1 } })
      .flatMap(each => seen(context, CheckUps.cache, each) ?? [])
    const med = context.store
      .find(MedicalEvents, { studentId: _id }, { sort: { createdDt: -1 } })
      .flatMap(each => seen(context, MedicalEvents.cache, each) ?? [])
    const charts = {
      htc: trend(checkUps, 'Height', { 'Height (cm)': 'hgt' }),
      wtc: trend(checkUps, 'Weight', { 'Weight (kg)': 'wgt' }),
      vtc: trend(checkUps, 'Vision', { 'Vision (L)': 'visionL', 'Vision (R)': 'visionR' }),
    }
    // The charts need the oldest first; this list is turned round to begin with the newest.
    const oth = checkUps
      .filter(each => each.dental || each.aler || each.drnote || each.attachURL?.length)
      .map(each => ({ odt: formatDay(each.observationDate), ...observed(each) }))
      .reverse()
    return {
      studentName,
      studentID,
      oth,
      med,
      ...charts,
      gshow: Object.values(charts).some(Boolean),
      oshow: oth.length > 0,
      mshow: med.length > 0,
    }
  }),
}
