/*
 * Defines the questions of a campaign: the form, the stored kind, and the checks on questions and
 * their answers. `answerType` steers them all. Through `having` it sets the conditions for the
 * option fields, which `surplusOptions` evaluates again to find those that no longer apply.
 * `questionProblem` compares a question with the others of its campaign, and `isAnswerTo` tests an
 * answer against the options or against the positions from `ticksOf`.
 */
import { fitsOptions, isChoice, optionsOf, type Position, positions } from '../choices.ts'
import type { Doc } from '../collections.ts'
import { choice, hidden, number, type RecordOf, record, required, rich, text } from '../fields.ts'
import { kind, shaped } from '../kind.ts'
import { matcher } from '../query.ts'
import type { Stamped } from './campaign.ts'

/**
 * A Yes/No question has options too, but always the first two, so it has no number to choose and
 * is missing here.
 */
const listsOptions = { answerType: { $in: ['2', '4'] } }

/** The questions that have an option in this position. */
const having = (position: Position) =>
  position <= '2'
    ? { answerType: { $in: ['1', '2', '4'] } }
    : { ...listsOptions, numberOfOpt: { $in: positions.filter(count => count >= position) } }

const option = (position: Position) => text(`Option ${position}`, { when: having(position) })

/**
 * With three options chosen for type 2, `option1` and `option2` apply by the type alone, `option3`
 * because 3 is among the counts from 3 upwards, and `option4` not at all. The cast gives back the
 * field names that `Object.fromEntries` loses.
 */
export const QuestionForm = record({
  schoolId: required(text('', hidden)),
  parentId: required(text('', hidden)),
  questionCode: required(text('Question Code(max 6 characters)')),
  question: required(rich('Question', 300)),
  sequence: required(number('Question Sequence')),
  answerType: required(
    choice(
      'Response Type',
      [
        { value: '1', label: 'Yes/No' },
        { value: '2', label: 'Select Options(Single)' },
        { value: '3', label: 'Open Ended' },
        { value: '4', label: 'Select Options(Multiple)' },
        { value: '5', label: 'Slider(5 Point)' },
        { value: '6', label: 'Slider(10 Point)' },
      ],
      { input: 'radio' },
    ),
  ),
  numberOfOpt: choice('Number of Options(max 9)', positions.slice(1), { when: listsOptions }),
  ...(Object.fromEntries(positions.map(position => [`option${position}`, option(position)])) as Record<
    `option${Position}`,
    ReturnType<typeof option>
  >),
  sliderLabel: text('Slider Labels(separated by comma)', { when: { answerType: { $in: ['5', '6'] } } }),
})
export type QuestionForm = RecordOf<typeof QuestionForm>

export interface CampaignQuestion extends Doc, QuestionForm, Partial<Stamped> {
  doctype: 'Question'
}
/**
 * The `doctype` keeps questions apart from the campaigns and answers stored under the same name.
 */
export const CampaignQuestions = kind(
  'Campaign',
  { doctype: 'Question' },
  'schoolId',
  shaped<CampaignQuestion>(QuestionForm),
)

/** The options that the form no longer shows, which would otherwise still be offered. */
export const surplusOptions = (question: QuestionForm) =>
  positions.filter(position => !matcher(having(position))(question)).map(position => `option${position}` as const)

/** What is wrong with a question, by field. `before` is how it is stored, `all` are the questions of its campaign. */
export function questionProblem(
  question: QuestionForm,
  before: CampaignQuestion | undefined,
  all: readonly CampaignQuestion[],
): Partial<Record<keyof QuestionForm, string>> | undefined {
  // The checks return at the first problem, so the result names one field at a time.
  const { questionCode, sequence } = question
  // An edited question must not clash with its own stored copy.
  const others = all.filter(each => each._id !== before?._id)
  if (before && questionCode !== before.questionCode) return { questionCode: 'Question code cannot be changed' }
  if (questionCode.length > 6) return { questionCode: 'Question code is longer than 6 characters!' }
  if (others.some(each => each.questionCode === questionCode.toUpperCase()))
    return { questionCode: 'Question code already exists!' }
  if (sequence && others.some(each => each.sequence === sequence)) return { sequence: 'Sequence number used!' }
  if (isChoice(question) && !optionsOf(question).length) return { option1: 'There is no option to choose from.' }
}

/**
 * Keyed by `answerType`. A type without an entry is no slider.
 */
export const sliderPoints: Partial<Record<string, number>> = { 5: 5, 6: 10 }

/**
 * What the positions of a slider are called, from 0. In the last one it stands before anybody has touched it. Other questions
 * have none.
 */
export function ticksOf({ answerType, sliderLabel = '' }: Pick<QuestionForm, 'answerType' | 'sliderLabel'>) {
  const points = sliderPoints[answerType]
  if (!points) return []
  // An empty text splits into one empty label, which falls back to its number below.
  const labels = sliderLabel.split(',')
  // One more name than there are points: type 5 gives 0 to 4 and then NA.
  const unnamed = [...Array(points).keys(), 'NA'].map(String)
  // Labels count by position, so `A,,C` on five points gives A, 1, C, 3, 4, NA. Labels beyond the
  // last position are dropped.
  return unnamed.map((name, position) => labels[position]?.trim() || name)
}

export function isAnswerTo(question: QuestionForm, answer: string) {
  // A blank answer can pass only for type 4, where nothing may be ticked.
  if (isChoice(question)) return fitsOptions(question, answer) && (!!answer.trim() || question.answerType === '4')
  // Open questions take any text. A slider's answer is the position as text, not its label: type 5
  // accepts `0` to `5`, the last being the untouched one.
  return question.answerType === '3' || ticksOf(question).some((_, position) => String(position) === answer)
}
