/*
 * Provides the forms for adding a question to a campaign and for editing one. Both take their
 * setup from useQuestionForm, which watches the draft so that labels follow the chosen answer type
 * while the form is being filled in. Questions live in the Campaign cache beside the campaigns,
 * told apart by doctype and tied to theirs by parentId.
 */
import { Pencil, Plus } from 'lucide-preact'
import type { CampaignMain } from '../../../contract/wellbeing/campaign.ts'
import {
  type CampaignQuestion,
  QuestionForm,
  questionProblem,
  sliderPoints,
} from '../../../contract/wellbeing/question.ts'
import { Campaign } from '../../core/service/caches.ts'
import { useDraft, type Values } from '../../kit/form/draft.ts'
import { FormButton } from '../../kit/form/FormDialog.tsx'

/**
 * The order matters to callers: the last entry has the highest sequence, and equal sequences fall
 * back on the creation date.
 */
export const questionsOf = (parentId: string) =>
  Campaign.find({ doctype: 'Question', parentId }, { sort: { sequence: 1, creationDate: 1 } })

const yesOrNo = { option1: { label: 'Label for Yes' }, option2: { label: 'Label for No' } }

/** What both forms have in common. Their words follow the type of answer that is chosen. */
function useQuestionForm(parentId: string, before?: CampaignQuestion) {
  const draft = useDraft()
  const answerType = String(draft.at('answerType').value)
  // One label per slider point and one more for NA, so a type with 5 points asks for 6. A type
  // without points gives 1.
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
    // While editing, the list still contains the question itself, so its earlier state is handed
    // over as well.
    refuse: (question: QuestionForm) => questionProblem(question, before, questionsOf(parentId)),
    done: 'updated. ',
  }
  return { form, answerType }
}

export function QuestionpCreate({ to }: { to: CampaignMain }) {
  const { form, answerType } = useQuestionForm(to._id)
  // The next whole number after the last question: 3.5 leads to 4, and a campaign without
  // questions starts at 1.
  const sequence = Math.floor(questionsOf(to._id).at(-1)?.sequence ?? 0) + 1
  return (
    <FormButton
      {...form}
      label="Add Question"
      icon={Plus}
      look="soft"
      title="Create Question"
      stays
      start={{ sequence, ...(answerType === '1' && { option1: 'Yes', option2: 'No' }) }}
      stamp={{ schoolId: to.schoolId, parentId: to._id }}
      submit="Add"
      save={question => Campaign.insert({ ...question, doctype: 'Question' })}
    />
  )
}

export const QuestionpOne = ({ of }: { of: CampaignQuestion }) => (
  <FormButton
    {...useQuestionForm(of.parentId, of).form}
    label="Edit"
    icon={Pencil}
    look="ghost"
    title="Edit Question"
    record={of}
    save={change => Campaign.update(of._id, change)}
  />
)
