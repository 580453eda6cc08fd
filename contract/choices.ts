/** Questions that are answered by choosing, in assessments and in campaigns alike. Options go by position, "1" to "9". */

export const positions = ['1', '2', '3', '4', '5', '6', '7', '8', '9'] as const
export type Position = (typeof positions)[number]

/** `answerType` is "1" for yes or no, "2" for one of the options and "4" for several. Other types have no options. */
export type ChoiceQuestion = { answerType?: string } & { [P in Position as `option${P}`]?: string }

const offered: Record<string, number> = { 1: 2, 2: 9, 4: 9 }

export const isChoice = ({ answerType = '' }: ChoiceQuestion) => Object.hasOwn(offered, answerType)
export const takesSeveral = ({ answerType }: ChoiceQuestion) => answerType === '4'

/** The options that have a text. A yes or no without any says just that. */
export function optionsOf(question: ChoiceQuestion): { position: Position; label: string }[] {
  if (!isChoice(question)) return []
  const isPlain = question.answerType === '1' && !question.option1 && !question.option2
  const labels: ChoiceQuestion = isPlain ? { option1: 'Yes', option2: 'No' } : question
  return positions.slice(0, offered[question.answerType!]).flatMap(position => {
    const label = labels[`option${position}`]
    return label ? { position, label } : []
  })
}

/** What is chosen, as a set: "3, 1" is 1 and 3. */
export const chosenIn = (answer = ''): string[] =>
  answer.trim() ? [...new Set(answer.split(',').map(part => part.trim()))].sort() : []

/** The one way to write a choice, so that two of them compare as texts: "1,3". */
export const tidyChoice = (answer: string | undefined) => chosenIn(answer).join()

/** Whether nothing but options of the question is chosen, and no more of them than it takes. */
export function fitsOptions(question: ChoiceQuestion, answer: string | undefined) {
  const chosen = chosenIn(answer)
  const options: string[] = optionsOf(question).map(option => option.position)
  return chosen.every(position => options.includes(position)) && (chosen.length <= 1 || takesSeveral(question))
}
