/*
 * Checks that both chart forms align their series on shared categories, and that `max` lands on
 * the axis of the figures.
 */
import { expect, it } from 'vitest'
import { columnChart, datasetChart } from './charts.ts'

/**
 * Categories come in order of first appearance over both series: A, B, C. The 0 must stay a zero,
 * while missing figures become null.
 */
const series = { Girls: new Map(Object.entries({ A: 1, B: 2 })), Boys: new Map(Object.entries({ C: 3, A: 0 })) }

it('puts each figure under its own category, in both forms', () => {
  expect(columnChart('bar', series).data.columns).toEqual([
    ['x', 'A', 'B', 'C'],
    ['Girls', 1, 2, null],
    ['Boys', 0, null, 3],
  ])
  expect(datasetChart('bar', series).data).toEqual({
    labels: ['A', 'B', 'C'],
    datasets: [
      { label: 'Girls', data: [1, 2, null] },
      { label: 'Boys', data: [0, null, 3] },
    ],
  })
})

it.each([
  ['bar', 'y'],
  ['horizontalBar', 'x'],
  ['radar', 'r'],
] as const)('the figures of a %s run along %s', (type, axis) => {
  expect(datasetChart(type, series, { max: 100 }).options?.scales?.[axis]?.max).toBe(100)
})
