/*
 * Brings together two sources: the homework record arrives by subscription in a cache, while the
 * state of the answer (`ansdet`, `open`, `eval`) is asked of the service separately. Assignment
 * asks for that state and holds whether the form is open. Answering then chooses between the form,
 * an invitation to write, and the closed view, and adds the evaluation when answering is closed.
 * The cached answers serve to notice changes; what is displayed comes from the service's reply.
 */
import { Info, NotebookPen, Pencil } from 'lucide-preact'
import { useLayoutEffect, useMemo } from 'preact/hooks'
import { today } from '../../contract/days.ts'
import type { AnswerStatus } from '../../contract/homework/calls.ts'
import { isPastDue } from '../../contract/homework/content.ts'
import { AnswerSchema, type HomeWork, type HomeWorkAnswer, isRewritten } from '../../contract/homework/homework.ts'
import { studentCalled } from '../../contract/people/names.ts'
import { slidePanel } from '../core/navigation/slidePanel.ts'
import { state } from '../core/person/state.ts'
import { ldate } from '../core/school/helpers.ts'
import { useAnswer, useNews } from '../core/service/answers.ts'
import { ClassHomeWork, ClassHomeWorkAns } from '../core/service/caches.ts'
import { call, overtaken } from '../core/service/connection.ts'
import { useSubscription } from '../core/service/subscriptions.ts'
import { _ } from '../core/texts/index.ts'
import { DeleteButton } from '../kit/ActionButton.tsx'
import { Button } from '../kit/Button.tsx'
import { Details } from '../kit/Details.tsx'
import { useOpen } from '../kit/DialogButton.tsx'
import { RecordForm } from '../kit/form/RecordForm.tsx'
import { Card } from '../kit/Page.tsx'
import { Shown } from '../kit/states.tsx'
import { ownStudent } from './content/classes.ts'
import { dateLines, topicLines, Written } from './content/Facts.tsx'
import { InView } from './content/InView.tsx'
import { ItemPage } from './content/ItemPage.tsx'
import { GivenAnswer, marksOf, Task } from './HomeWorkParts.tsx'

/** One piece of homework for a student or a parent: what there is to do, the answer, and what the teacher says. */
export default function ClsHomeWorkStdDisp() {
  const asked = useSubscription('classHomeWorkOne', state.school, state.record)
  // Undefined until the cache holds the record, which is why the title below has a fallback.
  const item = ClassHomeWork.findOne(state.record)
  // Also the key of Assignment: when another child is chosen the component is mounted anew, so an
  // open form isn't carried over to a different student.
  const student = ownStudent()?.id
  return (
    <ItemPage title={item?.shortDesc ?? _('clsGroup_2', 'Homework')} icon={NotebookPen} of={item} asked={asked}>
      {item => <Assignment key={student} of={item} student={student} />}
    </ItemPage>
  )
}

function Assignment({ of, student }: { of: HomeWork; student: string | undefined }) {
  // Another day, or another date for submitting, may open or close the answering.
  const now = useMemo(() => new Date(), [of.submitDt, today()])
  // `now` is one of the arguments, so it has to be the same object from render to render. A new
  // Date each time would make every render look like a new question.
  const asked = useAnswer('chkstdansclshomework', of._id, student, now)
  const answers = ClassHomeWorkAns.find({ parentId: of._id, studentId: student })
  // Boils the cached answers down to one string of times, to be compared by value. An answer
  // created at 1000 without an evaluation gives "1000,NaN"; a comment at 2000 turns it into
  // "1000,2000", and a removed answer leaves "".
  useNews(asked, true, answers.map(each => [each.createdDt, each.tDt].map(Number)).join())
  // Kept here and not in Answering, so that it outlives that component when Shown replaces its
  // content.
  const form = useOpen()
  // Whoever else was quicker is read first.
  useLayoutEffect(form.close, [overtaken.value])
  // Undefined before a reply has come and also when the reply has no `std`. In both cases the
  // status line and Answering are left out.
  const status = asked.value?.std ? asked.value : undefined
  return (
    <>
      <div class="card-box grid grid-cols-1 gap-3">
        <Details of={[...topicLines(of), [_('clsHomeWorkStdDisp_6', 'Evaluated'), marksOf(of)], ...dateLines(of)]} />
        {status && <p class="rounded-field bg-base-200 px-3 py-2 text-sm">{statusLine(status)}</p>}
        <Task
          of={of}
          note={_(
            'clsHomeWorkStdDisp_18',
            'Supporting Attachments/Documents. Click on the filename to open it. You can download by clicking download button.',
          )}
        />
        {(!of.submitDt || isPastDue(of)) && (
          <Button look="soft" class="h-auto min-h-10" onClick={() => slidePanel.showPanel('clsHomeWorkDispAns')}>
            {_('clsHomeWorkStdDisp_19', 'Check Solution/Answers by clicking')} <Info size={18} class="shrink-0" />
          </Button>
        )}
      </div>
      {/* It is asked again whenever others have written, and a form that is open stays. */}
      <Shown of={asked}>
        {() => status && <Answering of={status} form={form} parentId={of._id} studentId={student!} />}
      </Shown>
    </>
  )
}

/**
 * Ends with its own full stop, so callers add the next sentence after a space.
 */
const answeredOn = (answer: HomeWorkAnswer) =>
  `${_('clsHomeWorkStdDisp_13', 'Answered on')} ${ldate(answer.createdDt)}.`

/**
 * Two facts give four texts: whether there is an answer and whether answering is open. With an
 * answer and `open` false it reads as the name, "Answered on" with the date, and then "See Answer
 * by scrolling down."
 */
function statusLine({ ansdet, open }: AnswerStatus) {
  if (!ansdet)
    return open
      ? _('clsHomeWorkStdDisp_16', 'You have not answered yet. Write Answer by scrolling down')
      : _('clsHomeWorkStdDisp_17', 'You have not answered.')
  const where = open
    ? _('clsHomeWorkStdDisp_14', 'See Answer by scrolling down. Answer can be edited.')
    : _('clsHomeWorkStdDisp_15', 'See Answer by scrolling down.')
  return `${studentCalled(ansdet)} ${answeredOn(ansdet)} ${where}`
}

/**
 * Goes through the same four cases as statusLine, but for the card that holds the answer itself,
 * so it neither names the student nor tells anyone to scroll. It stands above the buttons while
 * answering is open and begins the `closed` text of the form afterwards.
 */
function invitation({ ansdet, open }: AnswerStatus) {
  if (!ansdet)
    return open ? _('clsHomeWorkStdDisp_22', 'To Write Answer') : _('clsHomeWorkStdDisp_17', 'You have not answered.')
  const where = open
    ? _('clsHomeWorkStdDisp_20', 'Answer is shown below. You can edit your answer')
    : _('clsHomeWorkStdDisp_21', 'Answer is shown below.')
  return `${answeredOn(ansdet)} ${where}`
}

interface AnsweringProps {
  of: AnswerStatus
  /**
   * Belongs to Assignment; Answering opens and closes it but doesn't create it.
   */
  form: ReturnType<typeof useOpen>
  /**
   * The `_id` of the homework, under which the answer is filed together with the student's id.
   */
  parentId: string
  studentId: string
}

/**
 * Has three layouts. Open with the form shown gives the form alone; open without it gives the
 * invitation, the buttons and any answer given so far; closed gives the form with its `closed`
 * text, then the answer and its evaluation.
 */
function Answering({ of, form, parentId, studentId }: AnsweringProps) {
  const { ansdet, open } = of
  // One element for two places: the card for writing, and the closed view further down. It starts
  // from `ansdet`, so editing begins with the earlier answer, while a first answer begins empty.
  const answer = (
    <RecordForm
      schema={AnswerSchema}
      about={[parentId, studentId]}
      start={ansdet}
      closed={open ? undefined : `${invitation(of)} Answers are no longer taken.`}
      stamp={{ parentId, studentId }}
      save={async (answer, _record, was) => {
        // The form closes after the call has succeeded. If the call fails, the next line isn't
        // reached and the form stays open.
        await call('insStdHomeWork', answer, was)
        form.close()
      }}
      submit={_('clsHomeWorkStdDisp_26', 'Insert')}
      reset={_('clsHomeWorkStdDisp_27', 'Cancel')}
      onReset={form.close}
    />
  )
  // `open` is tested as well because the time may run out while somebody is writing. The form then
  // moves to the layout below, where it carries its `closed` text.
  if (open && form.shown)
    return (
      <InView>
        <Card title={_('clsHomeWorkStdDisp_25', 'Enter the Answer here. You can add attachments as answers as well.')}>
          <p class="mb-3">
            {_('stdAttendence_1', 'For')} <b>{ownStudent()?.studentName}</b>
          </p>
          {answer}
        </Card>
      </InView>
    )
  // Deleting is offered while answering is open and an answer exists. The evaluation waits for the
  // closing, and gets the answer just when `eval` is set; otherwise it gets undefined and says
  // that nothing was given.
  return (
    <>
      <div class="card-box grid grid-cols-1 gap-4">
        {open ? (
          <div class="flex flex-wrap items-center justify-between gap-2">
            <p class="font-medium">{invitation(of)}</p>
            <div class="flex items-center gap-2">
              {ansdet && <DeleteButton run={() => ClassHomeWorkAns.remove(ansdet._id)} />}
              <Button onClick={form.open}>
                <Pencil size={18} /> {_('clsHomeWorkStdDisp_23', 'Click here')}
              </Button>
            </div>
          </div>
        ) : (
          answer
        )}
        {ansdet && (
          <GivenAnswer
            of={ansdet}
            note={_(
              'clsHomeWorkStdDisp_24',
              'Answer Attachments/Documents. Click on the filename to open it. You can download by clicking download button.',
            )}
          />
        )}
      </div>
      {ansdet && !open && <Evaluation of={of.eval ? ansdet : undefined} />}
    </>
  )
}

/**
 * Undefined stands for "not evaluated yet". For a rewritten answer the comment and marks still
 * appear, under a warning that they belong to an earlier one.
 */
function Evaluation({ of }: { of: HomeWorkAnswer | undefined }) {
  if (!of) return <Card>{_('clsHomeWorkStdDisp_30', 'Evaluation/Comment not done or given.')}</Card>
  return (
    <Card title={_('clsHomeWorkStdDisp_28', "Teacher's Comment")}>
      {isRewritten(of) && (
        <p class="mb-2 font-medium text-warning">This was said about an earlier answer, on {ldate(of.tDt)}.</p>
      )}
      <Written of={of.tcomment} />
      <p class="mt-3">
        {_('clsHomeWorkStdDisp_29', 'Evaluation/Score')}: <b class="text-lg text-primary">{of.tmark}</b>
      </p>
    </Card>
  )
}
