import { addDays, type Day, eachDay, formatDay, today } from '../../contract/days.ts'
import { countBy, groupBy, measure, share, sum } from '../../contract/sums.ts'
import type { CheckInRecord, Mood } from '../../contract/wellbeing/records.ts'
import { coloured, columnChart, columnPie } from '../core/outgoing/charts.ts'

/** Charts of check-ins. Happiness is the share of "Excited" and "Happy" among the answers that name a mood. */

type Answers = readonly CheckInRecord[]

/** Today and the days before it, the oldest first. */
export const lastDays = (count: number, until = today()) => eachDay(addDays(until, 1 - count), until)

const colours: Record<Mood, string> = {
  Excited: '#15803d',
  Happy: '#74c476',
  Ok: '#eab308',
  Sad: '#3b82f6',
  Angry: '#dc2626',
  Scared: '#9333ea',
  None: '#9ca3af',
}
const moods = Object.keys(colours)

const onAxis = (day: Day) => formatDay(day, 'DD-MMM')

/** For any day and the days before it, how happy these people were. A day weighs as much as it has answers. */
function happinessOf(answers: Answers) {
  const daily = measure(
    groupBy(answers, each => each.regDate),
    ofDay => ({
      happy: ofDay.filter(({ happyState }) => happyState === 'Excited' || happyState === 'Happy').length,
      named: ofDay.filter(({ happyState }) => happyState && happyState !== 'None').length,
    }),
  )
  return (span: number, until?: Day) => {
    const days = lastDays(span, until).flatMap(day => daily.get(day) ?? [])
    return share(
      sum(days, day => day.happy),
      sum(days, day => day.named),
      1,
    )
  }
}

/** Over the last 30 days. The first of its averages reaches 30 days further back. */
export function trend(answers: Answers, whose: string) {
  const happiness = happinessOf(answers)
  const moving = (span: number) => new Map(lastDays(30).map(day => [onAxis(day), happiness(span, day)]))
  const series = { '7 day average': moving(7), '30 day average': moving(30) }
  return columnChart('line', series, { title: `${whose}: % happy or excited`, max: 100 })
}

export function happinessByGroup(groups: ReadonlyMap<string, Answers>, title: string) {
  const happiness = measure(groups, happinessOf)
  const over = (span: number) => measure(happiness, of => of(span))
  return columnChart('bar', { 'Last 7 days': over(7), 'Last 30 days': over(30) }, { title, max: 100 })
}

export function moodsByGroup(groups: ReadonlyMap<string, Answers>, title: string) {
  const counts = measure(groups, group => countBy<CheckInRecord, unknown>(group, each => each.happyState))
  const series = moods.map(mood => [mood, measure(counts, count => count.get(mood) ?? 0)])
  return coloured(colours, columnChart('bar', Object.fromEntries(series), { title, stacked: true }))
}

/** Over the last 30 days. */
export function moodsByDay(answers: Answers, whose: string) {
  const days = groupBy(answers, each => each.regDate)
  return moodsByGroup(new Map(lastDays(30).map(day => [onAxis(day), days.get(day) ?? []])), `${whose}: moods by day`)
}

export function moodShares(answers: Answers, title: string) {
  const counts = countBy(
    answers.flatMap(each => each.happyState ?? []),
    String,
    moods,
  )
  return coloured(colours, columnPie('donut', new Map([...counts].filter(([, count]) => count)), title))
}
