/*
 * Checks how charts written in columns become datasets, how series stack, and how a chart becomes
 * rows of text or points in time. The functions are called directly, with no canvas or page. The
 * shared columns hold a null under `girls`, which has to stay null as data and become an empty
 * cell in the table.
 */
import { expect, test } from 'vitest'
import { datasetsOf, overTime, tableOf } from './datasets.ts'

const columns = [
  ['x', 'Jan', 'Feb'],
  ['boys', 3, 4],
  ['girls', 5, null],
]

test('columns become datasets', () => {
  const { type, data, options } = datasetsOf({
    data: { x: 'x', columns, type: 'bar', types: { girls: 'area' }, names: { boys: 'Boys' }, colors: { girls: 'red' } },
    axis: { rotated: true, y: { max: 10 } },
  })
  // Rotated, the categories lie along y, so the maximum given for the written y axis has to arrive
  // on the x scale.
  expect([type, options?.indexAxis, options?.scales?.x?.max]).toEqual(['bar', 'y', 10])
  expect(data.labels).toEqual(['Jan', 'Feb'])
  expect(data.datasets).toMatchObject([
    { type: 'bar', label: 'Boys', data: [3, 4] },
    { type: 'line', fill: true, label: 'girls', data: [5, null], backgroundColor: 'red' },
  ])
})

test('series of one group stand on each other, others beside them', () => {
  const chart = datasetsOf({
    data: { columns: [...columns, ['staff', 1, 1]], x: 'x', type: 'bar', groups: [['boys', 'girls']] },
  })
  // `staff` is in no group and keeps its own name as its stack.
  const [boys, girls, staff] = chart.data.datasets.map(({ stack }) => stack)
  expect([boys === girls, girls === staff, chart.options?.scales?.y?.stacked]).toEqual([true, false, true])
})

test('a pie has a part for each series', () => {
  const { data } = datasetsOf({
    data: {
      type: 'pie',
      columns: [
        ['male', 12, 1],
        ['female', 10],
      ],
    },
  })
  expect([data.labels, data.datasets[0]!.data]).toEqual([
    ['male', 'female'],
    [13, 10],
  ])
})

test('what a chart shows can be read as words', () => {
  const x = new Date(2026, 0, 5, 8, 15)
  const chart = {
    type: 'bar',
    data: { datasets: [{ label: 'Swipes', data: [{ x, y: 7 }] }] },
    options: { scales: { x: { type: 'time' } } },
  }
  expect(tableOf(chart)).toEqual([
    ['', 'Swipes'],
    ['05-Jan-26', '7'],
  ])
  // The point brings its own moment, so no labels are needed.
  expect(overTime(chart).data.datasets[0]!.data).toEqual([{ x: x.getTime(), y: 7 }])
  expect(tableOf(datasetsOf({ data: { x: 'x', columns } }))).toEqual([
    ['', 'boys', 'girls'],
    ['Jan', '3', '5'],
    ['Feb', '4', ''],
  ])
})
