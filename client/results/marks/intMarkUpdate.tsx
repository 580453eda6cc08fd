/*
 * Corrects the marks of a stored draft. The grid starts from the stored marks plus empty rows for
 * students who have none yet, and a second entry remembers the rows it started from. On saving,
 * those rows, the grid and the marks stored by now are merged, so corrections made elsewhere in
 * the meantime are taken into account. A successful save makes the sent rows the new starting
 * point.
 */
import { PencilLine } from 'lucide-preact'
import { type Classyear as ClassRecord, presentIn, presentOn } from '../../../contract/classes/classyear.ts'
import { formatDay } from '../../../contract/days.ts'
import { merged } from '../../../contract/merged.ts'
import { subjectCalled } from '../../../contract/people/names.ts'
import { type ClassResults as MarkSheet, SchemasClassResults } from '../../../contract/results/records.ts'
import { withId } from '../../../contract/words.ts'
import { linkTo } from '../../core/navigation/addresses.ts'
import { go } from '../../core/navigation/router.ts'
import { state } from '../../core/person/state.ts'
import { headingOf } from '../../core/school/classInContext.ts'
import { formatcls } from '../../core/school/helpers.ts'
import { ClassResults, Classyear } from '../../core/service/caches.ts'
import { useSubscription } from '../../core/service/subscriptions.ts'
import { useEntry } from '../../core/work/entry.ts'
import { Details } from '../../kit/Details.tsx'
import type { Values } from '../../kit/form/draft.ts'
import { RecordForm } from '../../kit/form/RecordForm.tsx'
import { Card, Page } from '../../kit/Page.tsx'
import { SheetRows } from '../../kit/sheet/rows.ts'
import { useSheet } from '../../kit/sheet/useSheet.ts'
import { failed, gridColumns, gridProblem, joinedSince, marksIn, sayDraft, storedRows } from './grid.ts'
import { MarksGrid } from './MarksGrid.tsx'
import { NoSheet } from './NoSheet.tsx'
import { useOpenSheet } from './openSheet.ts'
import { isMeant } from './seen.ts'

// A stored "NotConducted" stays until its cell is changed.
const columns = gridColumns(['Include/Exclude', ['Include', 'Exclude']])

/** Corrects the draft in context. */
export default function IntMarkUpdate() {
  const members = useSubscription('classesone', state.class)
  const aClass = Classyear.findOne(state.class)
  const { sheet, asked } = useOpenSheet()
  const title = `${headingOf(aClass)} Class Results Entry - Update`
  // The form waits for the class subscription too, because the rows for students who have joined
  // since are worked out from the class record.
  return (
    <Page title={title} icon={PencilLine} about={formatcls(state.class)} wide>
      {sheet && members.ready ? <Update key={sheet._id} sheet={sheet} of={aClass} /> : <NoSheet of={asked} />}
    </Page>
  )
}

interface Props {
  sheet: MarkSheet
  of: ClassRecord | undefined
}

function Update({ sheet, of }: Props) {
  return (
    <>
      <Card title="Current Information">
        <Details
          of={[
            ['Term', `${sheet.termId} ${sheet.description}`],
            ['Class', sheet.class1],
            !!sheet.section && ['Section', sheet.section],
            ['Subject', `${sheet.subId} ${subjectCalled(sheet)}`],
            ['Subject Category', sheet.subjectCategory],
            ['Year', sheet.currYear],
            ['MaxMarks', sheet.maxMarks],
            ['Created By', withId(sheet.teacherName, sheet.teacherId)],
            ['Creation Date', formatDay(sheet.observationDate)],
          ]}
        />
      </Card>
      <Card title="Changes Allowed">
        <Changes sheet={sheet} of={of} />
      </Card>
    </>
  )
}

/**
 * Holds the form and the grid together, and keeps the starting rows beside them for the merge.
 */
function Changes({ sheet, of }: Props) {
  // Students present on the day of the test and those in the class now are both considered; the
  // Set drops a record that is in both lists. Rows added this way have an empty mark and no
  // 'Include', so marksIn passes over them until something is entered.
  const stored = [
    ...storedRows(sheet.stdMarks),
    ...joinedSince(sheet.stdMarks, [...new Set([...presentOn(of, sheet.observationDate), ...presentIn(of)])]),
  ]
  const marks = useSheet(['intMarkUpdate', sheet._id], columns, () => stored, { record: sheet._id })
  const grid = marks.content
  // Falls back to the stored rows when nothing was kept from before.
  const beginning = useEntry(
    ['began', sheet._id],
    ([rows = stored] = []) => ({ rows: rows as unknown[][] }),
    () => grid.unsaved,
    { plain: ({ rows }) => [rows], record: sheet._id },
  )
  const began = beginning.content
  // An empty field of the form falls back to the sheet: with maxMarks left blank and 20 stored,
  // the check uses 20.
  const testIn = ({ typeOfMark, maxMarks }: Values) => ({
    typeOfMark: typeOfMark || sheet.typeOfMark,
    maxMarks: Number(maxMarks || sheet.maxMarks),
  })
  return (
    <RecordForm
      schema={SchemasClassResults}
      record={sheet}
      closed={sheet.mayFinish ? undefined : 'Only a draft can be changed, and only by whoever has entered it.'}
      fields={['status', 'typeOfMark', 'markRange', 'maxMarks']}
      looks={{ status: { choices: ['Draft', 'Final'] } }}
      below={<MarksGrid of={grid} />}
      along={[marks, beginning]}
      onDiscard={() => grid.load(stored)}
      precheck={entered => {
        if (entered.status === 'Draft') sayDraft()
        const students = stored.map(([id]) => String(id))
        return gridProblem(grid, testIn(entered), students)
      }}
      stamp={entered => {
        // All three sets of rows are read with the same test. A mark of 10 is 50 out of 100 at a
        // maximum of 20 but 25 at 40, so reading them with different maxima would make untouched
        // marks look changed.
        const test = testIn(entered)
        // The teacher may have corrected other marks in another window since this grid began.
        const [before, now] = [began.rows, stored].map(rows => marksIn(new SheetRows(columns, rows), test))
        return { maxMarks: test.maxMarks, stdMarks: merged(before, marksIn(grid, test), now) }
      }}
      save={async change => {
        const sent = grid.rows
        // Compares with the marks stored now and lays the changes over the sheet, so the question
        // concerns the sheet as it would become.
        if (!(await isMeant(grid, sheet.stdMarks, { ...sheet, ...change.set }))) return false
        await ClassResults.update(sheet._id, change, sheet)
        grid.saved(sent)
        // The cells are copied so that later typing in the grid can't alter the starting point of
        // the next merge.
        began.rows = sent.map(({ cells }) => [...cells])
      }}
      after={() => grid.unsaved || go(linkTo('/inputResultsOne/:id', sheet._id))}
      submit="Save"
      done="1"
      failed={failed}
    />
  )
}
