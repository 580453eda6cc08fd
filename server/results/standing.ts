/*
 * Sets a student's report card against those of the class and answers with charts and tables. The
 * handler finds the sheets under one reference and parts the student's from the others'.
 * `standingOf` breaks both into scores and groups them into tables, each with the student's own
 * scores and those of the class. `against` turns such a pair into figures, for one subject or for
 * a whole table, and the chart functions lay these out. They rely on `own` never being empty,
 * which `standingOf` sees to.
 */
import { Classes } from '../../contract/classes/kinds.ts'
import { dayAt } from '../../contract/days.ts'
import type { Analysis, ClassStanding, NamedChart } from '../../contract/results/analytics.ts'
import { ResultSheets } from '../../contract/results/kinds.ts'
import { notRanked, type StudentResultSheet } from '../../contract/results/resultSheets.ts'
import { average, groupBy, measure } from '../../contract/sums.ts'
import { datasetChart } from '../core/outgoing/charts.ts'
import type { Records } from '../core/records/records.ts'
import { type Handlers, Refused, signedIn } from '../core/rights/access.ts'
import { assertOn } from '../core/rights/features.ts'
import { seen } from '../core/rights/reads.ts'
import { coursesOf } from './gradebook.ts'
import { figureOf, figuresOf, haveMaxima, type Roll, rankOf, rollOf, type Score } from './ranking.ts'
import { categoryEntries, gridEntries, numberOf, placeIn, scored } from './scores.ts'

/** One table of the student's report card, and the same of the whole class. */
interface Compared {
  label: string
  own: Score[]
  all: Score[]
  roll: Roll
}

const bySubject = (scores: Score[]) => groupBy(scores, score => score.subject)

function against({ own, all, roll }: Omit<Compared, 'label'>) {
  const [student, compared] = [figureOf(own)!, figuresOf(all, roll)]
  // With no figures to compare, the student's own stands alone: highest, lowest and mean are then
  // the same, and `average` has something to reckon with.
  const figures = compared.size ? [...compared.values()] : [student]
  const place = rankOf(own[0]!.student, compared)
  const [mean, rank] = [average(figures, each => each)!, place ? `${place} of ${compared.size}` : notRanked]
  // The student's figure is put in once more because the compared ones may lack it: 80 against 60
  // and 70 gives a highest of 80, though the mean stays 65.
  return { student, max: Math.max(student, ...figures), min: Math.min(student, ...figures), mean, rank }
}

type Standings = Map<string, ReturnType<typeof against>>

/**
 * The student's series has to stay first, since `analysisOf` fills only the one at place 0.
 */
const seriesOf = (standings: Standings) => ({
  Student: measure(standings, each => each.student),
  'Class average': measure(standings, each => each.mean),
  Highest: measure(standings, each => each.max),
})

const tableLines = { Student: 'student', Max: 'max', Min: 'min', Average: 'mean', Rank: 'rank' } as const

function analysisOf({ label, own, all, roll }: Compared, place: number): Analysis {
  const ofClass = bySubject(all)
  // Own scores are a part of `all`, so each subject here is found in `ofClass` too. The map keeps
  // the order of the subjects, and labels, rows and series follow it.
  const standings = new Map(
    [...bySubject(own)].map(([subject, scores]) => [
      subject,
      against({ own: scores, all: ofClass.get(subject)!, roll }),
    ]),
  )
  const inPercent = haveMaxima(all)
  // Fewer than three spokes make no web.
  const data = datasetChart(standings.size < 3 ? 'bar' : 'radar', seriesOf(standings), inPercent ? { max: 100 } : {})
  // Three filled webs on each other hide the student's.
  const datasets = data.data.datasets.map((set, series) => ({ ...set, fill: !series }))
  return {
    label: inPercent ? `${label} (in %)` : label,
    charts: { chartid: `radar${place}`, data: { ...data, data: { ...data.data, datasets } } },
    labela: [...standings.keys()],
    table: Object.entries(tableLines).map(([label, field]) => ({
      label,
      data: [...standings.values()].map(each => each[field]),
    })),
    table1: [...standings].map(([subject, { student, max, min }]) => [subject, student, max, min]),
  }
}

function sharesChart(tables: Compared[]): NamedChart[] {
  const series = tables
    .filter(({ own }) => haveMaxima(own))
    .map(({ label, own }) => [label, measure(bySubject(own), scores => figureOf(scores)!)] as const)
  if (!series.length) return []
  const look = { title: 'Marks in per cent', max: 100 }
  return [{ chartid: 'barp', data: datasetChart('bar', Object.fromEntries(series), look) }]
}

function overallChart(tables: Compared[]): NamedChart[] {
  if (!tables.length) return []
  // Labels serve as keys. Grouping made them distinct, and `briefly` cuts the same beginning from
  // each, so they stay distinct.
  const standings = new Map(tables.map(table => [table.label, against(table)]))
  const look = { title: 'All subjects together, against the class' }
  return [{ chartid: 'bar', data: datasetChart('bar', seriesOf(standings), look) }]
}

/** Side by side, tables of one section need not each name it: a phone has no room for that. */
function briefly(tables: Compared[]) {
  // Takes the label up to its first colon and space: "Term 1: Marks" and "Term 1: Grades" become
  // "Marks" and "Grades". Without a colon the section is empty, and the labels stay as they are.
  const [section = ''] = /^.*?: /.exec(tables[0]?.label ?? '') ?? []
  if (!tables.every(({ label }) => label.startsWith(section))) return tables
  return tables.map(table => ({ ...table, label: table.label.slice(section.length) }))
}

/** Tells of the classmates only the highest, the lowest and the mean. */
function standingOf(store: Records, own: StudentResultSheet[], others: StudentResultSheet[]): ClassStanding {
  const aClass = store.get(Classes, own[0]!.classId)
  const courses = aClass ? coursesOf(store, aClass) : []
  // A card tells how things stood when it was made.
  const roll = rollOf(store, aClass, dayAt(own[0]!.creationDate))
  const entriesOf = (sheet: StudentResultSheet) =>
    [...categoryEntries(sheet), ...gridEntries(sheet, courses)].map(entry => ({
      ...entry,
      // One reference may hold several results, whose categories bear the same names.
      table: sheet.resDetail ? [sheet.resType, entry.table].filter(Boolean).join(': ') : entry.table,
    }))
  // Own and other sheets go through `scored` together, as who missed a mark shows only beside
  // those who have one. Tables in which the student has no mark are dropped.
  const tables = [...groupBy(scored([...own, ...others].flatMap(entriesOf), placeIn), score => score.table)]
    .map(([label, all]) => ({ label, own: all.filter(score => score.student === numberOf(own[0]!)), all, roll }))
    .filter(table => table.own.length)
  const brief = briefly(tables)
  return { barp: sharesChart(brief), bar: overallChart(brief), radar: tables.map(analysisOf) }
}

export const methods: Handlers = {
  stdAnalytics: signedIn((context, { stdId, classId, reference }) => {
    assertOn(context, 'marksAnalytics')
    const sheets = context.store.find(ResultSheets, { classId, reference })
    const own = sheets.filter(sheet => sheet.studentID === stdId && seen(context, 'StudentOther', sheet))
    // A reference that does not exist and a sheet the asker may not see end in the same refusal.
    if (!own.length) throw new Refused()
    return standingOf(
      context.store,
      own,
      sheets.filter(sheet => sheet.studentID !== stdId),
    )
  }),
}
