import { Pencil, Plus } from 'lucide-preact'
import type { CampaignMain } from '../../../contract/wellbeing/campaign.ts'
import {
  type CampaignQuestion,
  QuestionForm,
  questionProblem,
  sliderPoints,
} from '../../../contract/wellbeing/question.ts'
import { Campaign } from '../../core/service/caches.ts'
import { Button } from '../../kit/Button.tsx'
import { useOpen } from '../../kit/DialogButton.tsx'
import { useDraft, type Values } from '../../kit/form/draft.ts'
import { FormDialog } from '../../kit/form/FormDialog.tsx'

export const questionsOf = (parentId: string) =>
  Campaign.find({ doctype: 'Question', parentId }, { sort: { sequence: 1, creationDate: 1 } })

const yesOrNo = { option1: { label: 'Label for Yes' }, option2: { label: 'Label for No' } }

/** What both forms have in common. Their words follow the type of answer that is chosen. */
function useQuestionForm(parentId: string, before?: CampaignQuestion) {
  const draft = useDraft()
  const answerType = String(draft.at('answerType').value)
  const labels = (sliderPoints[answerType] ?? 0) + 1
  const form = {
    schema: QuestionForm,
    draft,
    wide: true,
    looks: {
      questionCode: { label: 'Question Code' },
      sliderLabel: {
        label: `You  need to enter ${labels} Labels separated by comma(first one is for Max value and last is NA)`,
      },
      ...(answerType === '1' && yesOrNo),
    },
    precheck: ({ questionCode }: Values) => (questionCode ? undefined : { questionCode: 'Question Code is mandatory' }),
    refuse: (question: QuestionForm) => questionProblem(question, before, questionsOf(parentId)),
    done: 'updated. ',
  }
  return { form, answerType }
}

export function AddQuestion({ to }: { to: CampaignMain }) {
  const dialog = useOpen()
  return (
    <>
      <Button look="soft" onClick={dialog.open}>
        <Plus size={18} /> Add Question
      </Button>
      {dialog.shown && <QuestionpCreate to={to} onClose={dialog.close} />}
    </>
  )
}

function QuestionpCreate({ to, onClose }: { to: CampaignMain; onClose: () => void }) {
  const { form, answerType } = useQuestionForm(to._id)
  const sequence = Math.floor(questionsOf(to._id).at(-1)?.sequence ?? 0) + 1
  return (
    <FormDialog
      {...form}
      title="Create Question"
      stays
      start={{ sequence, ...(answerType === '1' && { option1: 'Yes', option2: 'No' }) }}
      stamp={() => ({ schoolId: to.schoolId, parentId: to._id })}
      submit="Add"
      save={question => Campaign.insert({ ...question, doctype: 'Question' })}
      onClose={onClose}
    />
  )
}

export function EditQuestion({ of }: { of: CampaignQuestion }) {
  const dialog = useOpen()
  return (
    <>
      <Button look="ghost" onClick={dialog.open}>
        <Pencil size={18} /> Edit
      </Button>
      {dialog.shown && <QuestionpOne of={of} onClose={dialog.close} />}
    </>
  )
}

const QuestionpOne = ({ of, onClose }: { of: CampaignQuestion; onClose: () => void }) => (
  <FormDialog
    {...useQuestionForm(of.parentId, of).form}
    title="Edit Question"
    record={of}
    save={change => Campaign.update(of._id, change)}
    onClose={onClose}
  />
)
