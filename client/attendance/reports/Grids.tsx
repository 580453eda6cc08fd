/*
 * Draws attendance as tables of students by dates, with a coloured letter for each mark. `Grids`
 * pages through the tables and weighs each by its cells: 40 students by 35 columns are 1400 cells
 * and count as 28 lines. `Grid` draws one of them, with cells from `cellOf` and a legend from the
 * same `marks`, so that letters and legend can't differ.
 */
import { type AttendanceGrid, gridMarks } from '../../../contract/attendance/reports.ts'
import { Card } from '../../kit/Page.tsx'
import { ScrollBox } from '../../kit/ScrollBox.tsx'
import { Pages } from './Pages.tsx'

/**
 * Keyed by text, so that a mark is found whether it comes as a number or as a string. The legend
 * follows the order given here.
 */
const marks = new Map<string, { says: string; letter: string; look: string }>([
  [`${gridMarks.present}`, { says: 'Present', letter: 'P', look: 'bg-green-300' }],
  [`${gridMarks.absent}`, { says: 'Absent', letter: 'A', look: 'bg-red-700 text-white' }],
  [`${gridMarks.notified}`, { says: 'Absent, notified earlier', letter: 'N', look: 'bg-orange-400' }],
])

/** Students by dates, a grid for each class and subject. */
export const Grids = ({ of }: { of: AttendanceGrid[] }) => (
  <Pages title="Class-Student wise Attendance" of={of} linesOf={({ stdl, dt }) => (stdl.length * dt.length) / 50}>
    {grid => <Grid {...grid} />}
  </Pages>
)

/**
 * `dt` holds the whole heading row. Its first two entries head the columns about the student and
 * the dates follow, so each line of `stdl` has to be laid out the same way.
 */
function Grid({ cls, subject, dt, stdl }: AttendanceGrid) {
  const title = `From ${cls} - ${subject}`
  return (
    <Card title={title}>
      <ScrollBox label={title} class="max-h-[70dvh] overflow-x-auto">
        <table class="border-separate border-spacing-px text-left text-xs">
          <thead class="sticky top-0 z-1 bg-base-100">
            <tr>
              {dt.map((head, column) => (
                <th
                  key={column}
                  scope="col"
                  class={column < 2 ? lookOf(column) : 'min-w-12.5 whitespace-nowrap text-center'}
                >
                  {head}
                </th>
              ))}
            </tr>
          </thead>
          <tbody>
            {stdl.map((line, index) => (
              <tr key={index}>{line.map(cellOf)}</tr>
            ))}
          </tbody>
        </table>
      </ScrollBox>
      <p class="mt-3 flex flex-wrap gap-x-4 gap-y-1 text-xs">
        {[...marks.values()].map(({ says, letter, look }) => (
          <span key={says} class="flex items-center gap-1.5">
            <span class={`w-5 text-center ${look}`}>{letter}</span> {says}
          </span>
        ))}
      </p>
    </Card>
  )
}

/** The name stays in view. */
const lookOf = (column: number) => `whitespace-nowrap px-1.5 py-1 ${column === 1 ? 'sticky left-0 bg-base-100' : ''}`

function cellOf(value: AttendanceGrid['stdl'][number][number], column: number) {
  // A student may well have the id "1".
  const mark = column < 2 ? undefined : marks.get(`${value}`)
  // A value in a date column that isn't one of the three marks is shown as it came, in a plain
  // cell.
  return mark ? (
    <td key={column} class={`text-center ${mark.look}`} title={mark.says}>
      {mark.letter}
    </td>
  ) : (
    <td key={column} class={lookOf(column)}>
      {value}
    </td>
  )
}
