/*
 * Lets a teacher read one answer and evaluate it. `state.record` names the homework and `id` the
 * answer; one subscription asks for both, and each is then read from its own cache. Evaluation
 * switches between a summary and EvaluationForm. The form remembers which version of the answer
 * was read, checks it before saving and sends it along with the marks.
 */
import { Pencil } from 'lucide-preact'
import {
  EvaluationSchema,
  type HomeWorkAnswer,
  isAfterSolution,
  isRewritten,
} from '../../contract/homework/homework.ts'
import { state } from '../core/person/state.ts'
import { ldate } from '../core/school/helpers.ts'
import { ClassHomeWork, ClassHomeWorkAns } from '../core/service/caches.ts'
import { call } from '../core/service/connection.ts'
import { useSubscription } from '../core/service/subscriptions.ts'
import { _ } from '../core/texts/index.ts'
import { useEntry } from '../core/work/entry.ts'
import { Button } from '../kit/Button.tsx'
import { Details } from '../kit/Details.tsx'
import { useOpen } from '../kit/DialogButton.tsx'
import { useDraft } from '../kit/form/draft.ts'
import { RecordForm } from '../kit/form/RecordForm.tsx'
import { Card } from '../kit/Page.tsx'
import { dateLines, Written } from './content/Facts.tsx'
import { InView } from './content/InView.tsx'
import { ItemPage } from './content/ItemPage.tsx'
import { GivenAnswer, marksOf } from './HomeWorkParts.tsx'

/** One student's answer to the homework in hand, and the teacher's comment and marks for it. */
export default function ClsHomeWorkStdDispTeach({ id }: { id: string }) {
  const asked = useSubscription('classHomeWorkOneTeach', state.school, state.record, id)
  const item = ClassHomeWork.findOne(state.record)
  // May be undefined although the homework is there; the page then shows the details of the
  // homework alone.
  const answer = ClassHomeWorkAns.findOne(id)
  return (
    <ItemPage title={item?.shortDesc ?? _('clsGroup_2', 'Homework')} of={item} asked={asked}>
      {item => (
        <>
          <Details
            of={[
              [_('clsHomeWorkStdDispTeach_1', 'Subject'), item.subject],
              [_('clsHomeWorkStdDispTeach_2', 'Type'), item.docType],
              [_('clsHomeWorkStdDispTeach_3', 'Evaluated'), marksOf(item)],
              ...dateLines(item),
            ]}
          />
          {answer && <Answer of={answer} isLate={isAfterSolution(item, answer)} />}
          {answer && <Evaluation of={answer} />}
        </>
      )}
    </ItemPage>
  )
}

/**
 * Shared by the date of the answer and the date of its evaluation.
 */
const on = (date: Date | undefined) => `${_('clsHomeWorkStdDispTeach_11', 'on')} ${ldate(date)}`

/**
 * `tId` is the sign that somebody has evaluated, so the line on who and when depends on it.
 * `isLate` comes from the parent, because it takes the homework as well as the answer to tell.
 */
const Answer = ({ of, isLate }: { of: HomeWorkAnswer; isLate: boolean }) => (
  <div class="card-box grid grid-cols-1 gap-3">
    <div class="border-base-300 border-b pb-3 text-sm">
      <p>
        {_('clsHomeWorkStdDispTeach_10', 'Answer of')} <b>{of.studentName}</b> {on(of.createdDt)}.
      </p>
      {of.tId && (
        <p>
          {_('clsHomeWorkStdDispTeach_12', 'Evaluated/Commented on')} {ldate(of.tDt)}{' '}
          {_('clsHomeWorkStdDispTeach_13', 'by')} {of.tBy}.
        </p>
      )}
      {isLate && <p class="font-medium text-warning">It came when the solution could be read.</p>}
      {isRewritten(of) && <p class="font-medium text-warning">The answer was changed after that.</p>}
    </div>
    <GivenAnswer of={of} note={_('clsHomeWorkStdDispTeach_15', 'Answer Attachments/Documents')} />
  </div>
)

/** A family may answer anew while this is being written, or waits unsaved: the marks would be for what nobody has read. */
function EvaluationForm({ of, close }: { of: HomeWorkAnswer; close: () => void }) {
  // Created here and not left to RecordForm, because the entry below has to see whether anything
  // has been typed. It uses `peek`, which reads the signal without subscribing to it.
  const draft = useDraft()
  // Remembers the `createdDt` of the answer as it was read. `plain` writes that as a one-item list
  // and the second argument takes such a list back; without one it falls back to the current
  // `createdDt`. The two have to keep the same shape.
  const { content: read } = useEntry(
    ['read', of._id],
    ([at = of.createdDt] = []) => ({ at: at as Date }),
    () => Object.keys(draft.entered.peek()).length > 0,
    { plain: ({ at }) => [at] },
  )
  return (
    <RecordForm
      schema={EvaluationSchema}
      draft={draft}
      about={[of._id]}
      start={of}
      precheck={() => {
        // Compares moments through `getTime`, since two Date objects for the same moment are not
        // equal by `===`. If the answer read was from 10:00 and a new one came at 10:05, this save
        // is stopped with the message.
        if (read.at.getTime() === of.createdDt.getTime()) return undefined
        // Takes the new version as read, so the next attempt passes unless the answer has changed
        // yet again. Without this line every later attempt would be refused too.
        read.at = of.createdDt
        return { tcomment: 'The answer has been changed since you began. Please read it again first.' }
      }}
      stamp={{ parentId: of._id }}
      save={async (evaluation, _record, was) => {
        // `createdDt` has to follow the spread, so that it replaces the one in `was` with the
        // moment of the version that the teacher read. The form closes once the call has
        // succeeded.
        await call('insTeachHomeWork', evaluation, { ...was, createdDt: read.at })
        close()
      }}
      submit={_('clsHomeWorkStdDispTeach_19', 'Insert')}
      reset={_('clsHomeWorkStdDispTeach_20', 'Cancel')}
      onReset={close}
    />
  )
}

/**
 * EvaluationForm is mounted just while the form is shown, so its draft and its remembered date are
 * set up afresh at each opening.
 */
function Evaluation({ of }: { of: HomeWorkAnswer }) {
  const form = useOpen()
  if (form.shown)
    return (
      <InView>
        <Card title={_('clsHomeWorkStdDispTeach_18', 'Enter the Teacher comment')}>
          <EvaluationForm of={of} close={form.close} />
        </Card>
      </InView>
    )
  // Without a `tId` it says that there is no evaluation, and the line with the marks is left out.
  return (
    <Card title={_('clsHomeWorkStdDispTeach_16', 'Teacher Comments and Evaluation')}>
      <div class="grid grid-cols-1 justify-items-start gap-3">
        <p class="text-base-content/70 text-sm">
          {of.tId
            ? `${_('clsHomeWorkStdDispTeach_21', 'Evaluated by')}: ${of.tBy} (${of.tId}) ${on(of.tDt)}`
            : _('clsHomeWorkStdDispTeach_23', 'No Comments or Evaluation present')}
        </p>
        <Written of={of.tcomment} class="w-full" />
        {of.tId && (
          <p>
            {_('clsHomeWorkStdDispTeach_22', 'Marks/Score')}: <b>{of.tmark}</b>
          </p>
        )}
        <Button class="h-auto min-h-10" onClick={form.open}>
          <Pencil size={18} class="shrink-0" /> {_('clsHomeWorkStdDispTeach_17', 'Write/Edit Comment/Evaluation')}
        </Button>
      </div>
    </Card>
  )
}
