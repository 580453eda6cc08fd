import { chosenIn, isChoice, optionsOf } from '../../../contract/choices.ts'
import { compare } from '../../../contract/query.ts'
import { countBy, groupBy, share } from '../../../contract/sums.ts'
import { CampaignAnswers, type CampaignMain, type CampaignTarget } from '../../../contract/wellbeing/campaign.ts'
import { type CampaignQuestion, ticksOf } from '../../../contract/wellbeing/question.ts'
import { facts, heading, markupOf, paragraph, richText, subheading, table } from '../../core/outgoing/markup.ts'
import type { Records } from '../../core/records/store.ts'
import { allResponses } from './responses.ts'
import { questionsOf } from './rules.ts'

interface Said {
  by: CampaignTarget
  ans: string
}

const percent = (part: number, whole: number) => (whole ? `${share(part, whole)}%` : 'NA')

/** How many have responded, and what they said to each question. */
export function reportOn(store: Records, campaign: CampaignMain): string {
  const { campaignType } = campaign
  const targetList = allResponses(store, campaign)
  const done = targetList.filter(target => target.done).length
  const said = saidTo(store, campaign)
  const questions = campaignType === 'memo' ? [] : questionsOf(store, campaign._id)
  return markupOf(
    heading(campaign.campaignDesc),
    facts([
      ['Asked', targetList.length],
      [campaignType === 'memo' ? 'Acknowledged' : 'Responded', `${done} (${percent(done, targetList.length)})`],
      ['Yet to respond', targetList.length - done],
    ]),
    questions.map((question, place) => [
      subheading(`Question ${place + 1} (${question.questionCode})`),
      richText(question.question),
      summaryOf(question, said.get(question._id) ?? [], campaignType === 'consent'),
    ]),
  )
}

/** By question. Each target counts once: where two accounts have answered for it, the later word holds. */
function saidTo(store: Records, { _id, targetList = [] }: CampaignMain) {
  const answers = groupBy(store.find(CampaignAnswers, { parentId: _id }), answer => answer.id)
  const said = targetList.flatMap(by => {
    const items = (answers.get(by._id) ?? []).flatMap(answer => answer.qlist).sort((a, b) => +a.dt - +b.dt)
    const latest = new Map(items.flatMap(({ id, ans }) => (ans ? [[id, ans]] : [])))
    return [...latest].map(([question, ans]) => ({ question, by, ans }))
  })
  return groupBy(said, each => each.question)
}

/** A consent is of no use without knowing whose it is; the answers to a survey name nobody. */
function summaryOf(question: CampaignQuestion, said: Said[], named: boolean) {
  if (!said.length) return paragraph('No answers yet')
  const byName = (answerOf: (each: Said) => string) =>
    table(said, [
      ['Name', ({ by }) => by.name],
      ['Group', ({ by }) => by.classDescription],
      ['Answer', each => answerOf(each)],
    ])
  if (question.answerType === '3') {
    if (named) return byName(each => each.ans)
    // In the order of the targets, the list of respondents would tell whose each is.
    const texts = said.map(each => each.ans).sort(compare)
    return table(texts, [['Answers', text => text]])
  }

  const labels = new Map<string, string>(
    isChoice(question)
      ? optionsOf(question).map(({ position, label }) => [position, label])
      : ticksOf(question).map((label, position) => [String(position), label]),
  )
  const chosen = said.flatMap(each => chosenIn(each.ans))
  const counts = countBy(chosen, position => position, labels.keys())
  const inWords = ({ ans }: Said) =>
    chosenIn(ans)
      .map(position => labels.get(position))
      .join(', ')
  return [
    table(
      [...counts],
      [
        ['Answer', ([position]) => labels.get(position), { foot: 'Answered' }],
        ['Count', ([, count]) => count, { foot: said.length }],
        ['Share', ([, count]) => percent(count, said.length), { right: true }],
      ],
    ),
    named && byName(inWords),
  ]
}
