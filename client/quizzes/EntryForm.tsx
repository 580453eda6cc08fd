import { useMemo } from 'preact/hooks'
import type { Change } from '../../contract/change.ts'
import { isChoice, positions } from '../../contract/choices.ts'
import { EntrySchema, type QuizEntry, questionProblem } from '../../contract/quizzes/quiz.ts'
import { counted } from '../../contract/words.ts'
import { state } from '../core/person/state.ts'
import { ClassQuizMain, ClassQuizMainDet, ClassQuizMainDetStd } from '../core/service/caches.ts'
import { useSubscription } from '../core/service/subscriptions.ts'
import { _ } from '../core/texts/index.ts'
import { asking } from '../core/work/actions.ts'
import { ItemPage } from '../homework/index.ts'
import { useDraft, type Values } from '../kit/form/draft.ts'
import { RecordForm } from '../kit/form/RecordForm.tsx'

interface Props {
  docType: QuizEntry['docType']
  /** The entry to change. */
  id?: string
}

/**
 * A question or a placeholder of the assessment in hand: a new one, after which the next can follow, or a stored one. The screens
 * of new ones take no id: the side panel hands on what the screen before it was given.
 */
export function EntryPanel({ docType, id }: Props) {
  const asked = useSubscription('classQuizMainOne', state.class, state.record)
  const quiz = ClassQuizMain.findOne(state.record)
  const placeholder = id ? 'Update Placeholder' : _('clsQuizMainListStd_91', 'Create Placeholder')
  const title = docType === 'Question' ? `${id ? 'Update' : 'Create'} Question` : placeholder
  return (
    <ItemPage title={title} of={quiz} asked={asked}>
      {({ _id }) => <EntryForm parentId={_id} docType={docType} id={id} />}
    </ItemPage>
  )
}

/** After the highest number so far, and with two digits: as texts they then stand in the order of numbers. */
function nextSequence(parentId: string) {
  const numbers = ClassQuizMainDet.find({ parentId }).map(entry => Number.parseInt(entry.sequence ?? '', 10) || 0)
  return String(Math.max(0, ...numbers) + 1).padStart(2, '0')
}

const placeholderForm = {
  fields: ['question', 'sequence'],
  looks: { question: { label: 'Placeholder Description' }, sequence: { label: 'Placement Sequence' } },
} as const

function questionForm(answerType: string | undefined) {
  const yesOrNo = answerType === '1'
  const hint = answerType === '4' ? 'The numbers of the right options, such as 1,3.' : 'The number of the right option.'
  return {
    looks: {
      option1: { placeholder: yesOrNo ? 'Yes' : undefined },
      option2: { placeholder: yesOrNo ? 'No' : undefined },
      answer: isChoice({ answerType }) ? { hint } : { label: 'Model Answer' },
    },
    refuse: questionProblem,
  }
}

/** An emptied option may have left the form, and what doesn't show would stay as it was. */
const emptiedOptions = (entered: Values, stored: Values) =>
  Object.fromEntries(
    positions.map(position => `option${position}`).flatMap(key => (stored[key] && !entered[key] ? [[key, null]] : [])),
  )

/** Answers are kept by the numbers of their options, and mean whatever stands there. */
async function mayMoveOptions({ set = {}, unset = [] }: Change<QuizEntry>, entry: QuizEntry) {
  const changed = [...Object.keys(set), ...unset].some(name => /^option/.test(name) && entry[name as 'option1'])
  const answered = ClassQuizMainDetStd.count({ docType: 'Main', parentId: entry.parentId })
  if (!changed || !answered) return true
  const text = `${counted(answered, 'student')} may have answered already. An answer stands for the number of its option, and will mean what is written there now.`
  return !!(await asking.sure(text, 'Yes, change it!')())
}

function EntryForm({ parentId, docType, id }: Props & { parentId: string }) {
  const draft = useDraft()
  const isQuestion = docType === 'Question'
  const sequence = isQuestion ? nextSequence(parentId) : 'A'
  const start = useMemo(
    () => ({ sequence, ...(isQuestion && ({ answerType: '2', answerMarks: '1' } as const)) }),
    [sequence],
  )
  const form = {
    ...(isQuestion ? questionForm(draft.values.answerType as string | undefined) : placeholderForm),
    draft,
    schema: EntrySchema,
    reset: _('clsQuizMainListStd_92', 'Reset'),
  }
  if (id)
    return (
      <RecordForm
        {...form}
        record={ClassQuizMainDet.findOne(id)}
        stamp={(_touched, stored) => emptiedOptions(draft.values, stored)}
        save={async (change, entry) =>
          (await mayMoveOptions(change, entry)) && ClassQuizMainDet.update(id, change, entry)
        }
        submit="Update"
      />
    )
  return (
    <RecordForm
      {...form}
      about={[parentId]}
      start={start}
      stamp={{ schoolID: state.school, parentId, docType }}
      save={entry => ClassQuizMainDet.insert(entry)}
      submit={_('clsQuizMainListStd_53', 'Add')}
    />
  )
}
