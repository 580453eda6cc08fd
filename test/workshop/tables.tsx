/*
 * Shows the report table in three tabs: loans with many kinds of column, a very large table, and
 * one without rows. The rows are made by counting, so they are the same at each load. Loans go
 * through a signal into the table, and a row handed to onRow is told as a notice.
 */
import { useSignal } from '@preact/signals'
import { ExternalLink } from 'lucide-preact'
import { tell } from '../../client/core/work/notices.ts'
import { Dot } from '../../client/kit/Dot.tsx'
import { ReportTable } from '../../client/kit/report/ReportTable.tsx'
import type { Column } from '../../client/kit/report/report.ts'
import { Tabs } from '../../client/kit/Tabs.tsx'

interface Loan {
  id: string
  name: string
  born: Date
  classes: string[]
  points: number
  comment?: string
  list: string
  back: boolean
  aging: number
}

/**
 * A text that starts like a formula and an empty name are among them on purpose of variety: they
 * come round as the seventh and eighth of every eight rows.
 */
const names = ['Aarav Menon', 'Diya Krishnan', 'Ishaan Rao', 'Meera Joseph', 'Nikhil Iyer', 'Sara Thomas', '=1+1', '']

/**
 * Days stop at 28, so each date exists in every month: row 13 is born on 14 February 2012. Points
 * run from -3 to 3, and aging from 0 to 13, which reaches all four bands of lateness.
 */
const loans = (count: number): Loan[] =>
  Array.from({ length: count }, (_, i) => ({
    id: `B${i}`,
    name: names[i % names.length]!,
    born: new Date(Date.UTC(2012, i % 12, 1 + (i % 28))),
    classes: i % 3 ? ['5-A', `6-${i % 5}`] : ['7-B'],
    points: (i % 7) - 3,
    comment:
      i % 4 ? undefined : 'Came back with a torn cover, to be mended before it goes out to the next reader again',
    list: `<b>Maths</b><br>Art &amp; craft<img src=x onerror="document.title='run'">`,
    back: i % 2 > 0,
    aging: i % 14,
  }))

/**
 * Highest bound first, since the first match wins: an aging of 8 fails 11, passes 6 and is orange.
 * In rising order everything would match 0.
 */
const lateness = [
  { from: 11, colour: 'red', text: '>10 Days' },
  { from: 6, colour: 'orange', text: '6-10 Days' },
  { from: 1, colour: 'yellow', text: '1-5 Days' },
  { from: 0, colour: 'green', text: '' },
]
/**
 * The last bound is 0, so a match is certain as long as aging is not negative.
 */
const late = ({ aging }: Loan) => lateness.find(({ from }) => aging >= from)!

const columns: Column<Loan>[] = [
  ['Book Id', 'id', { width: 100, pinned: true }],
  ['Name', 'name'],
  ['DOB', 'born', { as: 'day' }],
  ['Class', 'classes'],
  ['Points', 'points'],
  ['Comment', 'comment', { width: 220, wrap: true }],
  ['Subjects', 'list', { as: 'markup', width: 160 }],
  ['Back', 'back', { as: 'tick' }],
  ['Aging', 'aging', { width: 120, draw: loan => <Dot colour={late(loan).colour}>{late(loan).text}</Dot> }],
  [
    'View\nDetail',
    undefined,
    {
      draw: loan => (
        <a href={`#${loan.id}`} class="btn btn-ghost btn-sm btn-square" aria-label={`Open ${loan.id}`}>
          <ExternalLink size={16} />
        </a>
      ),
    },
  ],
]

/**
 * Headings count from 1 and keys from 0: Column 1 reads f0. The rows below build their keys from
 * the same positions.
 */
const wide: Column<Record<string, string>>[] = Array.from({ length: 41 }, (_, i) => [`Column ${i + 1}`, `f${i}`])
/**
 * Built once, when the module loads: 20,000 rows of 41 cells.
 */
const many = Array.from({ length: 20_000 }, (_, place) =>
  Object.fromEntries(wide.map((_, column) => [`f${column}`, `row ${place} cell ${column}`])),
)

export default function Tables() {
  const few = useSignal(loans(60))
  return (
    <Tabs
      tabs={[
        [
          'Loans',
          () => (
            <ReportTable
              columns={columns}
              rows={few.value}
              height={500}
              onRow={loan => tell(loan.id, loan.name)}
              download="Download Data"
            />
          ),
        ],
        ['Many', () => <ReportTable columns={wide} rows={many} download="Download Data" file="students.xlsx" />],
        ['None', () => <ReportTable columns={columns} rows={[]} />],
      ]}
    />
  )
}
