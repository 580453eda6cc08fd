/*
 * Turns a student's reviews into average rows and into charts on a scale that ends at 5.
 * `ratingRows` sorts by date, groups and averages, and `averageChart` draws its rows; `trendAreas`
 * lists the subjects to choose from, whose `value` is the `subId` that `trendChart` takes. Reviews
 * without a rating are left out of the figures but still count as subjects in `trendAreas`, which
 * skips only those without a `subId`.
 */
import type { DatasetChart } from '../../../contract/charts.ts'
import { dayOf } from '../../../contract/days.ts'
import type { ReviewEntry } from '../../../contract/diary/studentNotes.ts'
import { subjectCalled } from '../../../contract/people/names.ts'
import { groupBy, rounded, sum } from '../../../contract/sums.ts'

/**
 * Just the fields used here, so anything that has them will do.
 */
type Rated = Pick<ReviewEntry, 'observationDate' | 'subId' | 'subject' | 'subjectCategory' | 'rating'>

/** Praise can be given without stars. The 0 of a negative review is a rating. */
const isRated = (review: Rated): review is Rated & { rating: number } => review.rating !== undefined

/** A row for each subject of each category, the one that was observed first at the top. */
export function ratingRows(reviews: readonly Rated[]) {
  // Filtering makes a new array, so the sort leaves the caller's list as it was.
  const byDate = reviews
    .filter(isRated)
    .sort((one, other) => one.observationDate.getTime() - other.observationDate.getTime())
  // The pair is written as JSON so that different pairs can't run together: "A-B" with "C" and "A"
  // with "B-C" would be the same key if joined by a dash. Since the input is sorted, groups arise
  // in the order of their first review.
  return [...groupBy(byDate, review => JSON.stringify([review.subjectCategory, review.subject])).values()].map(
    group => {
      // A group exists only because a review was put in it, so the first entry is there and the
      // division below is never by zero.
      const { subjectCategory = '', subject = '' } = group[0]!
      // With ratings 0, 3 and 4 the total is 7, `nos` is 3 and `avg` is 2.33. The total is kept
      // unrounded.
      const ratingTotal = sum(group, review => review.rating)
      return { subjectCategory, subject, ratingTotal, nos: group.length, avg: rounded(ratingTotal / group.length) }
    },
  )
}

/** Each subject once, as its last review calls it. */
export const trendAreas = (reviews: readonly Rated[]) =>
  [...new Map(reviews.flatMap(review => (review.subId ? [[review.subId, review] as const] : [])))].map(
    ([value, { subjectCategory, subject }]) => ({
      value,
      label: `${subjectCategory}-${subjectCalled({ subject, code: value })}`,
    }),
  )

/**
 * Splits pairs of name and figure into the parallel lists a chart needs. The figures run along y
 * for upright bars and along x for horizontal ones, and that axis is fixed from 0 to 5 so that
 * charts can be compared by eye.
 */
function bars(type: 'bar' | 'horizontalBar', title: string, label: string, figures: [string, number][]): DatasetChart {
  return {
    type,
    data: { labels: figures.map(([name]) => name), datasets: [{ label, data: figures.map(([, figure]) => figure) }] },
    options: {
      plugins: { title: { display: true, text: title }, legend: { display: false } },
      scales: { [type === 'bar' ? 'y' : 'x']: { beginAtZero: true, max: 5 } },
    },
  }
}

/**
 * The bars follow the order of the rows and carry the subject without its category.
 */
export const averageChart = (rows: ReturnType<typeof ratingRows>) =>
  bars(
    'horizontalBar',
    'Average Ratings',
    'Average',
    rows.map(row => [row.subject, row.avg]),
  )

/**
 * One bar per rated review of the subject, in the order the reviews are passed in; nothing is
 * sorted here, so a caller who wants a timeline passes them by date.
 */
export function trendChart(reviews: readonly Rated[], subId: string) {
  // Ratings 3, 0, 4 and one missing give three bars: 3, 0 and 4.
  const own = reviews.filter(isRated).filter(review => review.subId === subId)
  // The latest entry in the list names the chart. Without a rated review the name is empty and
  // there are no bars.
  const subject = own.at(-1)?.subject ?? ''
  return bars(
    'bar',
    `${subject} Ratings Trend`,
    subject,
    own.map(review => [dayOf(review.observationDate), review.rating]),
  )
}
