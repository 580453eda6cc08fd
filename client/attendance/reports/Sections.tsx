/*
 * Draws the sections of an attendance report: by class, by date, as headcounts and as totals. Each
 * exported section but `AbsencesByDate` hands its blocks to `Pages`, with a function that says how
 * many lines a block takes, and draws one card per block. `AbsencesByDate` is a bare table, used
 * within `ByClass` and also on its own. The columns are put together from shared pieces, and
 * `classTypes` decides throughout whether the class type is told.
 */
import type {
  AttendanceRow,
  AttendanceTotals,
  ClassSection,
  DateSection,
  Headcount,
  TotalsBlock,
} from '../../../contract/attendance/reports.ts'
import { sum } from '../../../contract/sums.ts'
import { Card } from '../../kit/Page.tsx'
import { type Column, Table, TwoLines } from '../../kit/Table.tsx'
import { Pages } from './Pages.tsx'

interface Props<T> {
  of: T[]
  /** Whether it says what was in the classroom and what online. */
  classTypes: boolean
}

const unbroken = (text: string) => <span class="whitespace-nowrap">{text}</span>
/**
 * One name per line, which `whitespace-pre` keeps apart. A missing list and an empty one both read
 * 'No one Absent'.
 */
const absentees = ({ slist }: AttendanceRow) => (
  <span class="whitespace-pre">{slist?.join('\n') || 'No one Absent'}</span>
)
/**
 * `Pages` goes by its longest block: if that has 120 rows, a page of 400 lines takes 3 blocks.
 */
const linesOf = ({ details }: { details: AttendanceRow[] }) => details.length

/**
 * The caller gives the first column, because the card's title already tells the other half: the
 * date under a class, the class under a date.
 */
function Absences({ of, first, classTypes }: Props<AttendanceRow> & { first: Column<AttendanceRow> }) {
  // Hides the `classType` further down, which also names a group of columns. The columns of this
  // table have no groups.
  const classType: Column<AttendanceRow> = ['Class Type', row => row.classType]
  // Rows without absentees are toned as good. This goes by the list of names, not by `count`.
  return (
    <Table
      rows={of}
      toneOf={row => (row.slist?.length ? undefined : 'good')}
      columns={[
        first,
        ['Total', row => row.total],
        ['Absent', row => row.count],
        ['Subject', row => row.subject],
        ...(classTypes ? [classType] : []),
        ['Student Name', absentees],
      ]}
    />
  )
}

export const AbsencesByDate = (props: Props<AttendanceRow>) => (
  <Absences {...props} first={['Date', row => unbroken(row.Date)]} />
)

export const ByClass = ({ of, classTypes }: Props<ClassSection>) => (
  <Pages title="Class wise Attendance Details" of={of} linesOf={linesOf}>
    {each => (
      <Card title={`${each.className} (${each.class}) ${classTypes ? each.classType : ''}`}>
        <AbsencesByDate of={each.details} classTypes={classTypes} />
      </Card>
    )}
  </Pages>
)

export const ByDate = ({ of, classTypes }: Props<DateSection>) => (
  <Pages title="Date wise Attendance Details" of={of} linesOf={linesOf}>
    {each => (
      <Card title={each.Date}>
        <Absences of={each.details} first={['Class', row => row.className]} classTypes={classTypes} />
      </Card>
    )}
  </Pages>
)

/** Its columns stand only in tables that count somebody there. */
const third = 'Other'

/**
 * The third part names the group a column belongs to, which tells the three columns headed 'Girls'
 * apart. Columns of one group have to stay side by side.
 */
const counts: Column<Headcount>[] = [
  ['Girls', row => row.female, 'On Roll'],
  ['Boys', row => row.male, 'On Roll'],
  [third, row => row.other, 'On Roll'],
  ['Girls', row => row.pfemale, 'Present'],
  ['Boys', row => row.pmale, 'Present'],
  [third, row => row.pother, 'Present'],
  ['Girls', row => row.afemale, 'Absent'],
  ['Boys', row => row.amale, 'Absent'],
  [third, row => row.aother, 'Absent'],
  ['Stds', row => row.total, 'Total'],
  ['Absent', row => row.count, 'Total'],
]
/**
 * Looks at `other` on the roll alone and decides for all three 'Other' columns at once. If it is 0
 * in each row, 8 of the 11 columns are left; a single row with 1 brings back all of them.
 */
const headcount = (rows: Headcount[]) => counts.filter(([head]) => head !== third || rows.some(row => row.other))
const classType: Column<{ classType: string }> = ['Class Type', row => row.classType, 'Others']
const error: Column<Headcount> = ['Error', row => row.err, 'Others']

/**
 * The same blocks as in `ByDate`, but with headcounts in place of the short figures. Whether
 * 'Other' shows is decided per date, so two cards on a page may differ in their columns.
 */
export const Summaries = ({ of, classTypes }: Props<DateSection>) => (
  <Pages title="Date wise Attendance Details" of={of} linesOf={linesOf}>
    {each => (
      <Card title={each.Date}>
        <Table<AttendanceRow>
          rows={each.details}
          columns={[
            ['Class', row => unbroken(row.className)],
            ...headcount(each.details),
            ['Subject', row => unbroken(row.subject), 'Others'],
            ...(classTypes ? [classType] : []),
            ['Student Name', absentees, 'Others'],
            error,
          ]}
        />
      </Card>
    )}
  </Pages>
)

/**
 * Each figure with the two lines of its heading. The lower line also serves as a mark: `Block`
 * finds the figures to leave out by comparing it with `third`.
 */
const totals: [keyof TotalsBlock['dataTotal'], above: string, below: string][] = [
  ['ncls', 'No of', 'Classes'],
  ['nclsp', 'Classes with', 'Attendance'],
  ['nclsn', 'Classes without', 'Attendance'],
  ['nfemale', 'On Roll', 'Girls'],
  ['nmale', 'On Roll', 'Boys'],
  ['nother', 'On Roll', third],
  ['nfemalep', 'Present', 'Girls'],
  ['nmalep', 'Present', 'Boys'],
  ['notherp', 'Present', third],
  ['nfemalea', 'Absent', 'Girls'],
  ['nmalea', 'Absent', 'Boys'],
  ['nothera', 'Absent', third],
  ['ntot', 'Total', 'Stds'],
  ['nclsa', 'Total', 'Absent'],
  ['nerr', 'In', 'Error'],
]

/**
 * A date weighs as much as the lessons in all its blocks: blocks of 30 and 25 lessons make 55, and
 * if no date has more, 7 of them fit on a page. The blocks are keyed by subject, so a date should
 * have each subject once.
 */
export const Totals = ({ of, classTypes }: Props<NonNullable<AttendanceTotals['absDetail5']>[number]>) => (
  <Pages
    title="Date wise Attendance Total Details"
    of={of}
    linesOf={({ data }) => sum(data, block => block.datasub.length)}
  >
    {({ dt, data }) => (
      <Card title={`Details for Date ${dt}`}>
        <div class="grid grid-cols-1 gap-3">
          {data.map(block => (
            <Block key={block.subject} of={block} classTypes={classTypes} />
          ))}
        </div>
      </Card>
    )}
  </Pages>
)

function Block({ of, classTypes }: { of: TotalsBlock; classTypes: boolean }) {
  const about = `for Date ${of.dt} Type: ${of.subject} ${classTypes ? of.classType : ''}`
  // Lifts the headcounts in `data` up to the lesson's own level, where `headcount` and the columns
  // look for them. If both have a field of the same name, the lesson's holds, being spread last.
  const rows = of.datasub.map(({ data, ...lesson }) => ({ ...data, ...lesson }))
  // The rows give the lessons one by one, and the second table is a single row from `dataTotal`,
  // not added up here. If `nother` is 0 there, 12 of its 15 figures remain.
  return (
    <>
      <h3 class="font-medium text-sm">Details {about}</h3>
      <Table<(typeof rows)[number]>
        rows={rows}
        columns={[
          ['Class', row => unbroken(row.className)],
          ['Taken', row => (row.take === 1 ? 'Yes' : 'No'), 'Attendance'],
          ...headcount(rows),
          error,
          ['Type', row => unbroken(row.subject), 'Others'],
          ...(classTypes ? [classType] : []),
        ]}
      />
      <h3 class="font-medium text-sm">Summary {about}</h3>
      <Table
        rows={[of.dataTotal]}
        columns={totals
          .filter(([, , below]) => below !== third || of.dataTotal.nother)
          .map(([figure, ...head]) => [<TwoLines key={figure} of={head} />, () => of.dataTotal[figure]])}
      />
    </>
  )
}
