/*
 * Shows the marks of a stored sheet for reading, in one of three forms chosen by its status. Tests
 * and summaries become a fixed grid whose first columns match those of the grids for entry.
 * Prepared reports and ranked summaries become a block for each student instead, the former drawn
 * with the same parts as the report cards.
 */
import { useMemo } from 'preact/hooks'
import { studentCalled } from '../../../contract/people/names.ts'
import type { ClassResults as MarkSheet } from '../../../contract/results/records.ts'
import { exempted, notRanked, whyNotRanked } from '../../../contract/results/resultSheets.ts'
import type { SheetColumn } from '../../../contract/sheets/columns.ts'
import { SheetRows } from '../../kit/sheet/rows.ts'
import { Sheet } from '../../kit/sheet/Sheet.tsx'
import { ResultTables, SubjectRemarks } from '../cards/ResultParts.tsx'
import { MarksTable } from '../MarksTable.tsx'
import { identityCells, identityColumns, storedRows, twoDecimals } from './grid.ts'

/** The marks on a sheet, in the form that its status gives them. */
export function SheetMarks({ of }: { of: MarkSheet }) {
  if (of.status === 'PrepLoad') return <Prepared of={of} />
  if (of.status === 'FinalSummary') return <Ranked of={of} />
  // Whatever is neither prepared nor ranked lands here, and Grid then separates 'Summary' from the
  // tests.
  return <Grid of={of} />
}

// For reading and copying

const figure = (title: string): SheetColumn => [title, 'number', { fixed: true, ...twoDecimals }]
/**
 * Without a width the column is left to the sheet's own default.
 */
const words = (title: string, width?: number): SheetColumn => [title, 'text', { fixed: true, width }]

/** With the columns of the grids that take marks first, so that what is copied here lands rightly there. */
const gridOf = (marks: string, others: SheetColumn[], rows: unknown[][]) =>
  new SheetRows(
    [
      ...identityColumns,
      figure(marks),
      words('Grade', 90),
      words('Include/Exclude\nNotConducted'),
      words('Remarks', 260),
      ...others,
    ],
    rows,
  )

/**
 * The mark out of 100 is fetched by position, so storedRows has to return one row for each entry
 * of stdMarks, in the same order.
 */
const testGrid = ({ maxMarks, stdMarks }: MarkSheet) =>
  gridOf(
    `Marks\nout of ${maxMarks}`,
    [figure('Marks\nout of 100')],
    storedRows(stdMarks).map((row, place) => [...row, stdMarks[place]!.mark100]),
  )

/**
 * The cells of a row must follow the order of the columns in gridOf, then the others. A test
 * counts for a student if it has a maximum: with maxmarkA [50, 0], markA [40, 0] and an avg, the
 * cells are 40 and the word for exempted. Without an avg the second cell stays blank and the row
 * reads 'Exclude'.
 */
const summaryGrid = ({ descriptionA = [], maxMarksA = [], termIdC = 0, stdMarks }: MarkSheet) =>
  gridOf(
    'Score\nout of 100',
    [
      figure(`Contribution\nout of ${termIdC}`),
      words('Tests\nconsidered'),
      ...descriptionA.map((test, place) => words(`${test}\nout of ${maxMarksA[place]}`)),
    ],
    stdMarks.map(row => [
      ...identityCells(row),
      row.final,
      row.grade,
      row.avg ? 'Include' : 'Exclude',
      row.stdRemarks,
      row.contribution,
      row.avg,
      ...descriptionA.map((_, place) => (row.maxmarkA?.[place] ? row.markA?.[place] : row.avg ? exempted : '')),
    ]),
  )

function Grid({ of }: { of: MarkSheet }) {
  // The rows are built again only when the record itself changes, so a mere redraw hands the sheet
  // the same object.
  const grid = useMemo(() => (of.status === 'Summary' ? summaryGrid(of) : testGrid(of)), [of])
  return <Sheet of={grid} height={560} />
}

// A block for each student

const blocks = 'grid grid-cols-1 items-start gap-x-8 gap-y-6 text-sm lg:grid-cols-2'

interface Numbers {
  studentID: string
  stdANo?: string
  stdRNo?: string
}

/**
 * The other ID is passed apart from the numbers because the two kinds of block keep it under
 * different names.
 */
const Who = ({ name, of, other }: { name: string; of: Numbers; other: string | undefined }) => (
  <header>
    <h3 class="font-semibold text-base">Name: {name}</h3>
    <p class="flex flex-wrap gap-x-4 text-base-content/70">
      <span>Student ID: {of.studentID}</span>
      <span>Admission No: {of.stdANo}</span>
      <span>Roll No: {of.stdRNo}</span>
      <span>Other ID: {other}</span>
    </p>
  </header>
)

/**
 * The grids of each student are passed on as loadMarks, the shape a single result sheet has. Since
 * many students share the page, whose puts name and ID into each table's label.
 */
const Prepared = ({ of }: { of: MarkSheet }) => (
  <div class={blocks}>
    {of.loadMarks?.map(block => (
      <article key={block.studentID} class="grid grid-cols-1 gap-2" aria-label={block.stdName}>
        <Who name={block.stdName} of={block} other={block.stdONo} />
        <ResultTables of={{ loadMarks: block.resultData }} headed whose={`${block.stdName} (${block.studentID})`} />
        <SubjectRemarks of={{ loadMarks: block.resultData }} />
      </article>
    ))}
  </div>
)

/**
 * A missing rank, or one of 0, shows the words for not ranked in the title. The reason is given
 * once, below all blocks and across both columns, if at least one student lacks a rank.
 */
const Ranked = ({ of }: { of: MarkSheet }) => (
  <div class={blocks}>
    {of.othMarks?.m2.map(block => (
      <article key={block.studentID} class="grid grid-cols-1 gap-2" aria-label={block.studentName}>
        <Who name={block.studentName} of={block} other={block.otherID} />
        <MarksTable
          label={`${studentCalled(block)} (${block.studentID})`}
          title={`${block.final} \u2003${block.rank ? `Rank: ${block.rank}` : notRanked}`}
          headings={block.header}
          rows={block.rows}
        />
      </article>
    ))}
    {of.othMarks?.m2.some(block => !block.rank) && <p class="col-span-full text-base-content/70">{whyNotRanked}</p>}
  </div>
)
