import { chosenIn, isChoice, optionsOf } from '../../../contract/choices.ts'
import { compare } from '../../../contract/query.ts'
import { countBy, groupBy, share } from '../../../contract/sums.ts'
import type { CampaignMain, CampaignTarget } from '../../../contract/wellbeing/campaign.ts'
import { CampaignAnswers } from '../../../contract/wellbeing/kinds.ts'
import { type CampaignQuestion, ticksOf } from '../../../contract/wellbeing/question.ts'
import { facts, heading, markupOf, paragraph, richText, subheading, table } from '../../core/outgoing/markup.ts'
import type { Records } from '../../core/records/records.ts'
import { signatureOf } from '../../core/rights/writer.ts'
import { targetsOf } from './audience.ts'
import { questionsOf } from './rules.ts'

interface Said {
  by: CampaignTarget
  ans: string
  /** Who has said it, where the parents of a child say different things. */
  signed?: string
}

const percent = (part: number, whole: number) => (whole ? `${share(part, whole)}%` : 'NA')

/** How many have responded, and what they said to each question. */
export function reportOn(store: Records, campaign: CampaignMain): string {
  const { campaignType } = campaign
  const targetList = targetsOf(store, campaign)
  const done = targetList.filter(target => target.done).length
  const said = saidTo(store, campaign, targetList)
  const questions = questionsOf(store, campaign)
  return markupOf(
    heading(campaign.campaignDesc),
    facts([
      ['Asked', targetList.length],
      [campaignType === 'memo' ? 'Acknowledged' : 'Responded', `${done} (${percent(done, targetList.length)})`],
      ['Yet to respond', targetList.length - done],
    ]),
    questions.map((question, index) => [
      subheading(`Question ${index + 1} (${question.questionCode})`),
      richText(question.question),
      summaryOf(question, said.get(question._id) ?? [], campaignType === 'consent'),
    ]),
  )
}

/**
 * By question. Each target counts once: where two accounts have answered for it, the later word holds. A consent is none
 * while one of the parents refuses, so there each keeps the own word.
 */
function saidTo(store: Records, { _id, campaignType }: CampaignMain, targetList: CampaignTarget[]) {
  const answers = groupBy(store.find(CampaignAnswers, { parentId: _id }), answer => answer.id)
  const said = targetList.flatMap(by => {
    const items = (answers.get(by._id) ?? [])
      .flatMap(({ aid, qlist }) => qlist.flatMap(item => (item.ans ? { ...item, ans: item.ans, aid } : [])))
      .sort((a, b) => +a.dt - +b.dt)
    return [...groupBy(items, item => item.id)].flatMap(([question, given]): (Said & { question: string })[] => {
      if (campaignType === 'consent' && new Set(given.map(item => item.ans)).size > 1)
        return given.map(({ ans, aid }) => ({ question, by, ans, signed: signatureOf(store, aid) }))
      return [{ question, by, ans: given.at(-1)!.ans }]
    })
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
      ['Answer', each => [answerOf(each), each.signed && ` (${each.signed})`]],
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
