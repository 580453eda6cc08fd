/*
 * Enters the marks of a new test for one class and stores them as a draft. The chosen day decides
 * who gets a row; the form and the grid are filled side by side and meet in stamp, which turns the
 * grid into the marks of the sheet. Saving runs through precheck, the question of isMeant and the
 * server call, and only then is the grid emptied for the next test.
 */
import { useSignal } from '@preact/signals'
import { PencilLine } from 'lucide-preact'
import { useLayoutEffect } from 'preact/hooks'
import type { Classyear as ClassRecord } from '../../../contract/classes/classyear.ts'
import { joinedAfter, presentOn } from '../../../contract/classes/stays.ts'
import { type Day, isDay, today } from '../../../contract/days.ts'
import { NewMarkSheet, participations } from '../../../contract/results/records.ts'
import { ownEmployee } from '../../core/person/own.ts'
import { state } from '../../core/person/state.ts'
import { formatcls } from '../../core/school/helpers.ts'
import { Classyear } from '../../core/service/caches.ts'
import { call } from '../../core/service/connection.ts'
import { useSubscription } from '../../core/service/subscriptions.ts'
import { useDraft, type Values } from '../../kit/form/draft.ts'
import { RecordForm } from '../../kit/form/RecordForm.tsx'
import { Card, Page } from '../../kit/Page.tsx'
import { useSheet } from '../../kit/sheet/useSheet.ts'
import { Arrived, NoData } from '../../kit/states.tsx'
import { blankRows, failed, gridColumns, gridProblem, marksIn, sayDraft } from './grid.ts'
import { MarksGrid } from './MarksGrid.tsx'
import { isMeant } from './seen.ts'

/**
 * Made once for the module, so each render hands over the same array. The cells are read by
 * position in marksIn, so the order of columns has to match the rows from blankRows.
 */
const columns = gridColumns(['Include/Exclude\nNotConducted', participations])

/** The marks of the class in context in a new test. */
export default function IntMark() {
  const asked = useSubscription('classesone', state.class)
  const aClass = Classyear.findOne(state.class)
  return (
    <Page title="Class Results Entry" icon={PencilLine} about={formatcls(state.class)} wide>
      <Arrived of={asked}>
        {aClass ? <Entry key={aClass._id} of={aClass} /> : <NoData>No class is chosen.</NoData>}
      </Arrived>
    </Page>
  )
}

function Entry({ of }: { of: ClassRecord }) {
  const draft = useDraft()
  // Today stands in until the form has a day.
  const day = (draft.at('observationDate').value as Day | undefined) ?? today()
  const there = blankRows(presentOn(of, day))
  const marks = useSheet(['intMark', of._id], columns, () => there)
  const grid = marks.content
  const isStored = useSignal(false)
  // The office may correct a day of joining meanwhile.
  const who = there.map(([id]) => id).join()
  // The ids are joined to a string because the list of rows is a new array on each render and
  // would set this off every time. While the day is only half typed, isDay keeps the rows as they
  // are.
  useLayoutEffect(() => {
    if (isDay(day)) grid.enlist(there)
  }, [grid, day, who])
  // Everybody on the class list who has an id, not just those present on the chosen day.
  const students = of.studentList?.flatMap(each => each.studentID ?? []) ?? []

  // Unsaved entries keep the grid on screen and open to saving even when the chosen day leaves no
  // one in the class.
  const isNobody = !there.length && !grid.unsaved
  // Withdraws the note on the last stored test, then returns the first problem under the field it
  // belongs to, or undefined if saving may go on.
  const precheck = (entered: Values) => {
    isStored.value = false
    sayDraft()
    if (isNobody) return { observationDate: 'Nobody was in the class on this day' }
    return gridProblem(grid, entered, students)
  }
  return (
    <Card>
      <RecordForm
        schema={NewMarkSheet}
        draft={draft}
        about={[of._id]}
        fields={[
          'termId',
          'description',
          'descriptionLong',
          'subId',
          'observationDate',
          'status',
          'typeOfMark',
          'markRange',
          'maxMarks',
        ]}
        looks={{ termId: { choices: { pick: 'classTerms' } }, subId: { choices: { pick: 'classSubjects' } } }}
        start={day => ({ observationDate: day, status: 'Draft' as const })}
        below={
          <>
            <NotYetThere of={of} on={day} />
            {!isNobody && <MarksGrid of={grid} />}
            {isStored.value && !grid.unsaved && (
              <p role="status">The marks are stored. This table is for the next test.</p>
            )}
          </>
        }
        along={[marks]}
        onDiscard={() => grid.load(there)}
        precheck={precheck}
        stamp={test => ({ classId: of._id, status: 'Draft', stdMarks: marksIn(grid, test) })}
        save={async sheet => {
          // Taken before the first await, since the teacher may go on typing while the question or
          // the call is pending.
          const sent = grid.rows
          // A new test has no earlier marks, hence the empty list. Returning false ends the saving
          // with the grid untouched.
          if (!(await isMeant(grid, [], sheet))) return false
          // If the call fails, the lines below don't run, so the entries stay unsaved in the grid.
          await call('internalR2', { ...sheet, ...copiedFrom(of, sheet) })
          grid.saved(sent)
          // The next test has marks of its own.
          if (!grid.unsaved) grid.load(there)
          // The note also needs a grid without unsaved entries, so it vanishes once marks of the
          // next test are typed.
          isStored.value = true
        }}
        submit="Save"
        done={['success', 'posted']}
        failed={failed}
      />
    </Card>
  )
}

/**
 * Warns of students missing from the grid because they joined later. Without a full day, or with
 * nobody to name, it shows nothing.
 */
function NotYetThere({ of, on }: { of: ClassRecord; on: Day }) {
  const later = isDay(on) && joinedAfter(of, on)
  if (!later) return null
  return (
    <p class="alert alert-soft alert-warning" role="status">
      Joined the class after this day, and so can’t have marks here: {later}
    </p>
  )
}

/** What a sheet repeats of its class. */
function copiedFrom({ schoolID, class1, section, termList, subList }: ClassRecord, { termId, subId }: NewMarkSheet) {
  // A subject that isn't in the list leaves both values undefined instead of failing.
  const { subject, subjectCategory } = subList?.find(each => each.subId === subId) ?? {}
  const termDesc = termList?.find(each => each.termId === termId)?.desc
  // The time of saving matters to the list of sheets, which sorts by lastUpdateDt.
  const stamps = { schoolId: schoolID, teacherId: ownEmployee(), lastUpdateDt: new Date() }
  return { ...stamps, class1, section, termDesc, subject, subjectCategory }
}
