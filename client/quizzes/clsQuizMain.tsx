/*
 * Gives a teacher one page for running an assessment, from its details and dates to the students'
 * results. The record in state says which one it is; the page subscribes to it, reads it and its
 * entries from the caches, and hands them down to the details, the buttons and the three tabs.
 * Plain edits go through the cache, while steps such as closing, copying, evaluating and deleting
 * are calls that take the assessment's id. The warnings about what families can see are worked out
 * before a change is sent.
 */
import { Archive, Calculator, ListChecks, Lock, LockOpen, Pencil, Plus } from 'lucide-preact'
import { presentOr, type RollLine } from '../../contract/classes/classyear.ts'
import {
  inOrder,
  isReleased,
  isRevealed,
  type Quiz,
  QuizSchema,
  type Totals,
  whyClosed,
} from '../../contract/quizzes/quiz.ts'
import { backToList } from '../core/navigation/router.ts'
import { slidePanel } from '../core/navigation/slidePanel.ts'
import { state } from '../core/person/state.ts'
import { ClassQuizMain, ClassQuizMainDet, ClassQuizMainDetStd, Classyear } from '../core/service/caches.ts'
import { call } from '../core/service/connection.ts'
import { useSubscription } from '../core/service/subscriptions.ts'
import { _ } from '../core/texts/index.ts'
import { asking } from '../core/work/actions.ts'
import { oops } from '../core/work/notices.ts'
import {
  CopyButton,
  DatesButton,
  dateLines,
  datesFirst,
  deleteWarning,
  ItemActions,
  ItemPage,
  NotifyButton,
  provided,
  ShowButton,
  shownLine,
  subjectLook,
  Written,
} from '../homework/index.ts'
import { ActionButton, DeleteButton, FaceButton } from '../kit/ActionButton.tsx'
import { Button } from '../kit/Button.tsx'
import { Details } from '../kit/Details.tsx'
import { FormButton } from '../kit/form/FormDialog.tsx'
import { Table } from '../kit/Table.tsx'
import { Tabs } from '../kit/Tabs.tsx'
import { Preview } from './Entry.tsx'
import { EntryTable } from './EntryTable.tsx'

/** One assessment for its teacher: what it is, what to do with it, its entries, and who has answered how. */
export default function ClsQuizMain() {
  const asked = useSubscription('classQuizMainOne', state.class, state.record)
  // Sorted once for the whole page, so the list and the preview agree in order, and the buttons
  // get the ids of the same entries.
  const entries = inOrder(ClassQuizMainDet.find({ parentId: state.record }))
  return (
    <ItemPage
      title={_('clsQuizMainListStd_18', 'Assessments, Quizzes Main')}
      icon={ListChecks}
      of={ClassQuizMain.findOne(state.record)}
      asked={asked}
      wide
    >
      {quiz => (
        <>
          <About of={quiz} />
          <Actions of={quiz} parts={entries.map(entry => entry._id)} />
          <Tabs
            tabs={[
              [_('clsQuizMainListStd_2', 'List'), () => <EntryTable of={entries} changeable />],
              [_('clsQuizMainListStd_72', 'Preview'), () => <Preview of={entries} />],
              [_('clsQuizMainListStd_26', 'Status'), () => <Status of={quiz} />],
            ]}
          />
        </>
      )}
    </ItemPage>
  )
}

/**
 * The line on showing says that answering is allowed only if both hold: whyClosed gives no reason,
 * and the assessment is released. The form sends its change to the cache under the assessment's
 * id.
 */
const About = ({ of }: { of: Quiz }) => (
  <div class="card-box grid grid-cols-1 gap-2">
    <header class="flex items-center justify-between gap-2">
      <h2 class="wrap-anywhere">
        {_('clsQuizMainListStd_59', 'Working on')}: <b class="font-semibold">{of.shortDesc}</b>
      </h2>
      <FormButton
        label={_('clsQuizMainListStd_60', 'Update Details')}
        title={_('clsQuizMainListStd_60', 'Update Details')}
        icon={Pencil}
        bare
        wide
        stays
        schema={QuizSchema}
        looks={{ subId: subjectLook }}
        record={of}
        save={change => ClassQuizMain.update(of._id, change)}
      />
    </header>
    <Details
      sparse
      of={[
        [_('clsQuizMainListStd_6', 'Subject'), of.subject],
        shownLine(
          of,
          whyClosed(of) || !isReleased(of)
            ? _('clsQuizMainListStd_61', ' (Not allowed to answer)')
            : _('clsQuizMainListStd_62', '  (Allowed to answer) '),
        ),
        ...dateLines(of),
        [_('clsQuizMainListStd_20', 'Lesson'), of.lesson],
      ]}
    />
    <Written of={of.longDesc} />
  </div>
)

/** What families have read can't be taken back, so it is said before closing or opening, and before new dates do the same. */
function aboutKeys(quiz: Quiz, change: Partial<Quiz>) {
  // Asks the same question of the assessment as it stands and of a copy with the change laid over
  // it, so the effect is known before anything is stored.
  const [now, then] = [quiz, { ...quiz, ...change }].map(isRevealed)
  // If the change leaves the visibility of the results as it was, there is nothing to warn of, and
  // the callers get an empty text.
  if (now === then) return ''
  // The two differ from here on, so a false value means that results which were visible will be
  // hidden again.
  return then
    ? 'Families will then see the scores and the correct answers.'
    : 'Students can then answer what they haven’t answered yet. Families may have seen the correct answers already.'
}

/**
 * The button for closing wants dates first and then Show, in that order, as the first text found
 * wins. Its warning is worked out for the opposite of the present state, but the call sends the
 * present state itself: a closed assessment sends true, and one without the field sends false. New
 * dates bring a warning about the keys only if the assessment is shown. The entry ids in parts go
 * along to the show, notify and copy buttons, whereas the deletion sends the assessment's id
 * alone.
 */
const Actions = ({ of, parts }: { of: Quiz; parts: string[] }) => (
  <ItemActions>
    <DatesButton
      label={_('clsQuizMainListStd_63', 'Set Dates')}
      of={of}
      method="chgdtquizmainid"
      warning={dates => (of.show ? aboutKeys(of, dates) : '')}
    />
    <ShowButton label={_('clsQuizMainListStd_64', 'Show Hide')} of={of} parts={parts} method="showquizmain" />
    <NotifyButton label={_('clsQuizMainListStd_65', 'Notify')} of={of} parts={parts} method="notifyclsquiz" />
    <ActionButton
      label={of.close ? 'Open for Answering' : _('clsQuizMainListStd_66', 'Close for Answering')}
      icon={of.close ? LockOpen : Lock}
      look="soft"
      ask={provided(
        datesFirst(of) || (!of.show && 'Set Show first'),
        asking.sure(
          `This will toggle flag to allow the students to answer! ${aboutKeys(of, { close: !of.close })}`,
          'Yes, Toggle !',
        ),
      )}
      run={() => call('showquizmainClose', of._id, !!of.close)}
      done={['Hi...', 'Toggled for answering!']}
      failed={oops}
    />
    <CopyButton label={_('clsQuizMainListStd_67', 'Copy to Class')} of={of} parts={parts} method="moveclsquiztocls" />
    <ActionButton
      label={_('clsQuizMainListStd_68', 'Copy to Repo')}
      icon={Archive}
      look="soft"
      sends={[of._id, ...parts]}
      ask={asking.sure('This will move all this to School Repository!', 'Yes, move it!')}
      run={() => call('moveclsquiztoschlrepo', of._id)}
      done={['Hi...', 'Moved to school repo!']}
      failed={oops}
    />
    <FaceButton
      label={_('clsQuizMainListStd_70', 'Question')}
      icon={Plus}
      onClick={() => slidePanel.showPanel('clsQuizMainQInsert')}
    />
    <FaceButton
      label={_('clsQuizMainListStd_71', 'Placeholder')}
      icon={Plus}
      look="soft"
      onClick={() => slidePanel.showPanel('clsQuizMainPInsert')}
    />
    <DeleteButton
      label={_('clsQuizMainListStd_69', 'Delete')}
      warning={deleteWarning}
      run={() => call('delquizmainid', of._id)}
      after={backToList}
    />
  </ItemActions>
)

/**
 * Pairs a column title with the field of an attempt it shows. Being a function, it looks up the
 * texts at each render and not once on loading; typing the fields as keys of Totals makes a
 * misspelt one fail to compile.
 */
function totals(): [string, keyof Totals][] {
  const question = _('clsQuizMainListStd_70', 'Question')
  return [
    [`${_('clsQuizMainListStd_85', 'Total')} ${question}`, 'tQuestions'],
    [`${_('clsQuizMainListStd_86', 'Max')} ${_('clsQuizMainListStd_87', 'Mark')}`, 'maxmark'],
    [_('clsQuizMainListStd_34', 'Answered'), 'answered'],
    [_('clsQuizMainListStd_88', 'Scored'), 'marks'],
    [`${question} ${_('clsQuizMainListStd_89', 'Marked')}`, 'qAssessed'],
    [`${question} ${_('clsQuizMainListStd_90', 'Not Marked')}`, 'qNotAssessed'],
  ]
}

/**
 * Sets the class roll against the attempts, so that the table also shows who has not answered. The
 * marks come from the cached attempts; the Evaluate button sends the assessment's id and works out
 * nothing here.
 */
function Status({ of }: { of: Quiz }) {
  // Only records with docType Main count as attempts. The map is keyed by student, so if a student
  // had two, the later one found would stand.
  const attempts = new Map(
    ClassQuizMainDetStd.find({ parentId: of._id, docType: 'Main' }).map(attempt => [attempt.studentId, attempt]),
  )
  // The test tells presentOr who has an attempt, using the roll line's _id, which is what the
  // attempts hold as studentId.
  const students = presentOr(Classyear.findOne(of.classId), each => attempts.has(each._id!))
  // A student without an attempt keeps the row with attempt undefined, which leaves the response
  // and the totals blank. An attempt whose student is not among these students gets no row.
  const rows = students.map(student => ({ ...student, attempt: attempts.get(student._id!) }))
  type Row = (typeof rows)[number]
  const student = _('clsQuizMainListStd_44', 'Student')
  return (
    <div class="card-box grid grid-cols-1 gap-3">
      <header class="flex flex-wrap items-center justify-between gap-2">
        <h2 class="font-semibold">{_('clsQuizMainListStd_80', 'Status of Response')}</h2>
        <ActionButton
          label={_('clsQuizMainListStd_81', 'Evaluate')}
          icon={Calculator}
          run={() => call('clsquizevaluate', of._id)}
          done={['Hi...', 'Done please check']}
          failed={oops}
        />
      </header>
      {!isRevealed(of) && (
        <p class="text-base-content/70 text-sm">
          Families see scores and correct answers once you have evaluated and closed it, or after its submit date.
        </p>
      )}
      <Table
        rows={rows}
        empty="The class has no students."
        named={1}
        columns={[
          [`${student} ${_('clsQuizMainListStd_45', 'Id')}`, row => row.studentID],
          [`${student} ${_('clsQuizMainListStd_82', 'Name')}`, row => row.studentName],
          [_('clsQuizMainListStd_83', 'Response'), row => row.attempt && <Check of={of} by={row} />],
          ...totals().map(([title, field]): [string, (row: Row) => number | undefined] => [
            title,
            row => row.attempt?.[field],
          ]),
        ]}
      />
    </div>
  )
}

/**
 * Drawn only in rows that have an attempt, which is why the Yes needs no condition.
 */
function Check({ of, by: { _id = '', studentName, studentID } }: { of: Quiz; by: RollLine }) {
  const check = _('clsQuizMainListStd_84', 'Check')
  // Two different ids travel here: studentId is the roll line's _id, by which attempts are
  // matched, and stdId is the studentID shown in the table. A line with _id k7 and studentID 1042
  // gives studentId k7 and stdId 1042.
  const response = { classId: of.classId, parentId: of._id, studentId: _id, studentName, stdId: studentID }
  return (
    <span class="inline-flex items-center gap-2 whitespace-nowrap">
      {_('clsQuizMainListStd_57', 'Yes')}
      <Button look="soft" onClick={() => slidePanel.showPanel('clsQuizQuestionDispStdMain', response)}>
        {check}
      </Button>
    </span>
  )
}
