/*
 * Checks how reviews become table rows, a choice of subjects and chart figures. One small set of
 * reviews serves both tests.
 */
import { expect, test } from 'vitest'
import { dateOf } from '../../../contract/days.ts'
import { ratingRows, trendAreas, trendChart } from './ratings.ts'

/**
 * Deliberately out of date order, with one subject name in two categories, a rating of 0 and one
 * review without a rating. Each of these matters to an expectation below.
 */
const reviews = (
  [
    ['2026-07-03', 'ENG', 'Languages', 'English', 3],
    ['2026-07-01', 'ART', 'Hobbies', 'English', 5],
    ['2026-07-02', 'ENG', 'Languages', 'English', 0],
    ['2026-07-09', 'ENG', 'Languages', 'English', 4],
    ['2026-07-10', 'ENG', 'Languages', 'English', undefined],
  ] as const
).map(([day, subId, subjectCategory, subject, rating]) => ({
  observationDate: dateOf(day),
  subId,
  subjectCategory,
  subject,
  rating,
}))

// The hobby review of 1 July precedes the first language one of 2 July, so it leads although it
// comes second in the input.
test('ratings are summed by category and subject, from the earliest on; praise without stars is none', () => {
  // For Languages, 0 + 3 + 4 = 7 over 3 reviews gives 2.33. The 0 counts, and the unrated review
  // adds to neither sum nor number.
  expect(ratingRows(reviews)).toEqual([
    { subjectCategory: 'Hobbies', subject: 'English', ratingTotal: 5, nos: 1, avg: 5 },
    { subjectCategory: 'Languages', subject: 'English', ratingTotal: 7, nos: 3, avg: 2.33 },
  ])
})

// Here the order is that of the input, not of the dates, so ENG comes first.
test('a trend holds the reviews of one subject', () => {
  expect(trendAreas(reviews).map(area => area.label)).toEqual(['Languages-English', 'Hobbies-English'])
  // The 0 is kept between its neighbours and the unrated review leaves no gap.
  expect(trendChart(reviews, 'ENG').data.datasets[0]!.data).toEqual([3, 0, 4])
})
