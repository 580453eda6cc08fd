/*
 * Shows one marks sheet with its details and marks, and offers the actions that its state allows.
 * Opened lays out the page and decides by mayFinish and by the status 'PrepLoad' which buttons
 * appear. The steps table holds the wording of the server methods, and Step turns one entry into a
 * button that asks first and then calls. Deleting stands apart, since a final sheet takes another
 * path and needs a longer warning.
 */
import { Pencil } from 'lucide-preact'
import type { Classyear as ClassRecord } from '../../../contract/classes/classyear.ts'
import { formatDay } from '../../../contract/days.ts'
import { subjectCalled } from '../../../contract/people/names.ts'
import type { ClassResults as MarkSheet } from '../../../contract/results/records.ts'
import { counted, withId } from '../../../contract/words.ts'
import { linkTo } from '../../core/navigation/addresses.ts'
import { go } from '../../core/navigation/router.ts'
import { state } from '../../core/person/state.ts'
import { hiddenHere } from '../../core/school/features.ts'
import { formatcls, ldatet } from '../../core/school/helpers.ts'
import { ClassResults, Classyear } from '../../core/service/caches.ts'
import { call } from '../../core/service/connection.ts'
import { useSubscription } from '../../core/service/subscriptions.ts'
import { asking } from '../../core/work/actions.ts'
import { oops } from '../../core/work/notices.ts'
import { ActionButton, DeleteButton } from '../../kit/ActionButton.tsx'
import { Details, type Line } from '../../kit/Details.tsx'
import { HiddenNote } from '../../kit/HiddenNote.tsx'
import { Card, Page } from '../../kit/Page.tsx'
import { Drafts } from './Drafts.tsx'
import { NoSheet } from './NoSheet.tsx'
import { useOpenSheet } from './openSheet.ts'
import { ResultJob } from './ResultJob.tsx'
import { SheetMarks } from './SheetMarks.tsx'
import { tellUnmarked } from './seen.ts'

/** The marks sheet in context, and all that can be done with it. */
export default function ClsResultsOne() {
  // A deletion asks otherwise where there is a summary, and a report names the drafts.
  useSubscription('intResList', state.school, state.class)
  // While there is no sheet, asked lets NoSheet tell how the request stands.
  const { sheet, asked } = useOpenSheet()
  // The key mounts everything below afresh when another sheet is opened, so nothing held for one
  // sheet carries over to the next. The class is looked up by the sheet's own classId, not by the
  // class in context, and may be undefined.
  return (
    <Page title="Class Results Details" about={formatcls(state.class)} classMenu wide>
      {sheet ? <Opened key={sheet._id} sheet={sheet} of={Classyear.findOne(sheet.classId)} /> : <NoSheet of={asked} />}
    </Page>
  )
}

/**
 * Finalise and Edit depend on mayFinish; the report job, the drafts and the three loading steps
 * depend on 'PrepLoad'. Delete is offered for every sheet. The report job also needs the class
 * record, so it waits until that is found.
 */
const Opened = ({ sheet, of: aClass }: { sheet: MarkSheet; of: ClassRecord | undefined }) => (
  <>
    <div class="flex flex-wrap justify-end gap-2">
      {sheet.mayFinish && (
        <>
          <Step of={sheet} method="finalStdMarks" />
          <a class="btn btn-soft" href={linkTo('/intResultsUpd', { record: sheet._id })}>
            <Pencil size={18} /> Edit
          </a>
        </>
      )}
      {sheet.status === 'PrepLoad' && aClass && <ResultJob of={aClass} report={sheet} />}
      <Delete sheet={sheet} />
    </div>
    <Card>
      <div class="grid items-start gap-x-8 gap-y-1.5 lg:grid-cols-3 [&_dt]:w-30">
        {headOf(sheet).map((lines, place) => (
          <Details key={place} of={lines} />
        ))}
      </div>
    </Card>
    <Card title="Marks List">
      {sheet.status === 'PrepLoad' && (
        <div class="mb-5 grid gap-3">
          <HiddenNote of="results" />
          <Drafts of={sheet.classId} terms={sheet.termIdA} />
          <div class="grid gap-2 md:flex">
            <Step of={sheet} method="loadStdMarks" />
            <Step of={sheet} method="delStdMarks" look="soft" />
            <Step of={sheet} method="statusStdMarks" look="soft" />
          </div>
        </div>
      )}
      <SheetMarks of={sheet} />
    </Card>
  </>
)

/**
 * Gives three groups of lines for either kind of sheet, one for each column of the wide grid in
 * Opened.
 */
function headOf(sheet: MarkSheet): Line[][] {
  const cls: Line[] = [
    ['Class', sheet.class1],
    ['Section', sheet.section],
  ]
  const made: Line[] = [
    ['Created by', withId(sheet.teacherName, sheet.teacherId)],
    ['Observation Date', formatDay(sheet.observationDate)],
    ['Last Update Date', ldatet(sheet.lastUpdateDt)],
  ]
  const year: Line = ['Year', sheet.currYear]
  // A sheet in preparation gets no lines for a single term, subject or maximum. Its terms are read
  // from termIdA, by the list of drafts.
  if (sheet.status === 'PrepLoad')
    return [
      [...cls, year],
      [
        ['Type', 'Prepare to Load'],
        ['Description', sheet.description],
      ],
      made,
    ]
  // Empty descriptions are dropped before joining: 'Test 1' and 'Algebra' give 'Test 1 - Algebra',
  // while 'Test 1' alone gets no trailing dash.
  return [
    [
      ['Term', sheet.termId],
      ...cls,
      ['Subject', `${sheet.subId} ${subjectCalled(sheet)}`],
      ['Subject Category', sheet.subjectCategory],
    ],
    [
      year,
      ['Description', [sheet.description, sheet.descriptionLong].filter(Boolean).join(' - ')],
      ['Result Type', sheet.typeOfMark],
      ['Range', sheet.markRange],
      ['MaxMarks', sheet.maxMarks],
      ['Type', sheet.status],
    ],
    made,
  ]
}

/**
 * Each key is also the name of the server method that Step calls, so renaming a key changes the
 * call. The keys type the method prop of Step as well, which stops a button without wording from
 * compiling.
 */
const steps = {
  finalStdMarks: {
    label: 'Finalise',
    // What tellUnmarked has to say is added to the question sentence by sentence. If it yields
    // nothing, only the first sentence is asked.
    ask: (sheet: MarkSheet) =>
      asking.sure(['You are making the results final!', ...tellUnmarked(sheet)].join(' '), 'Yes, make it final!'),
    done: 'Marks made final!',
  },
  loadStdMarks: {
    label: 'Load Marks to Student',
    ask: () => asking.sure('This will Load this result to the student record with hide status!'),
    done: 'Marks Loaded!',
  },
  delStdMarks: {
    label: 'Delete Loaded Student Marks',
    ask: () =>
      asking.toDelete(
        'This will delete this results from all students of this class! What was remarked on them goes too. To hide them and keep the remarks, load the marks again.',
      ),
    done: 'Marks deleted!',
  },
  statusStdMarks: {
    label: 'Change status of marks loaded - show',
    // The counterpart of loading, which by its own question stores the marks with hide status;
    // this step turns them to show.
    ask: () =>
      asking.sure(
        'This will change the status of this results for all students of this class!',
        'Yes, change to show!',
      ),
    done: 'Marks status changed to Show!',
  },
}

/**
 * One button for any entry of steps. The question is made from the sheet, and the call carries the
 * ids of the class and the sheet, along with the school of the sheet rather than the one in
 * context.
 */
function Step({ of, method, look }: { of: MarkSheet; method: keyof typeof steps; look?: 'soft' }) {
  const { label, ask, done } = steps[method]
  // Only the step that shows the marks asks whether results are hidden here. If so, that note
  // follows the success message, because "changed to Show" alone would promise too much.
  const unseen = method === 'statusStdMarks' ? hiddenHere('results') : undefined
  return (
    <ActionButton
      label={label}
      look={look}
      ask={ask(of)}
      sends={[of._id]}
      settles
      run={() => call(method, { classId: of.classId, id: of._id }, of.schoolId)}
      done={['Hi...', unseen ? `${done} ${unseen}` : done]}
      failed={oops}
    />
  )
}

const summaryWarning =
  'There is a summary record based on this record and it may need to be created again. This may affect other summary calculations. If you confirm, all the teachers will be notified to check!'

/** Nobody can correct a final mark. */
const howToCorrect = ({ stdMarks }: MarkSheet) =>
  `The marks and remarks of ${counted(stdMarks.length, 'student')} are then gone for good. To correct one, copy the marks list first, and paste it into a new test.`

/**
 * Words the warning and chooses the way of deleting by status. Only a final sheet gets the advice
 * on copying the marks list first, and the summary warning needs a matching summary besides.
 */
function Delete({ sheet }: { sheet: MarkSheet }) {
  const { _id, schoolId, classId, termId, subId, currYear, status } = sheet
  // Class, term, subject and year must all match, so a summary of another term leaves the plain
  // warning. The status is tested first, which spares the search for any sheet that isn't final.
  const isSummedUp =
    status === 'Final' && !!ClassResults.findOne({ status: 'Summary', classId, termId, subId, currYear })
  const warning = isSummedUp ? summaryWarning : 'You will not be able to recover this!'
  const run = async () => {
    // A sheet that isn't final is deleted by a server method, whose promise is returned so that a
    // failure reaches the button.
    if (status !== 'Final') return call('delResult', { _id }, schoolId)
    // Awaited before the notice: if the removal fails, the error leaves run here and nobody is
    // told of a deletion that didn't happen. The notice itself isn't awaited, and its failure is
    // only logged.
    await ClassResults.remove(_id)
    // The sheet is gone, whatever becomes of the notice.
    call('intResNotify', _id, 'FinalDel').catch(console.warn)
  }
  return (
    <DeleteButton
      warning={status === 'Final' ? `${warning} ${howToCorrect(sheet)}` : warning}
      run={run}
      done="Your file has been deleted."
      failed={isSummedUp ? 'You are not allowed to delete - ' : 'You are not allowed to delete- '}
      after={() => go('/inputResults')}
    />
  )
}
