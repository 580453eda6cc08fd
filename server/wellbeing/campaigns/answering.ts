import type { UsrRole } from '../../../contract/accounts/user.ts'
import { isChoice, tidyChoice } from '../../../contract/choices.ts'
import { Students } from '../../../contract/people/kinds.ts'
import { type CampaignAnswer, type CampaignMain, hasAnswered, whyShut } from '../../../contract/wellbeing/campaign.ts'
import { CampaignAnswers, CampaignQuestions, Campaigns, LapsedAnswers } from '../../../contract/wellbeing/kinds.ts'
import { isAnswerTo } from '../../../contract/wellbeing/question.ts'
import { studentsLost } from '../../accounts/owners.ts'
import type { Records } from '../../core/records/records.ts'
import { type Handlers, Refused, signedIn, wrong } from '../../core/rights/access.ts'
import { type Publishers, records } from '../../core/wire/live.ts'
import { asksNoMore } from './audience.ts'
import { askedBy, questionsOf } from './rules.ts'

type Item = Omit<CampaignAnswer['qlist'][number], 'dt'>

export const methods: Handlers = {
  // The profile says at any time whom a campaign asks.
  chkcampPresent: signedIn(() => undefined),

  chkIfAns: signedIn((context, id) => {
    const idlist = askedBy(context, context.store.get(Campaigns, id))
    return { chk: idlist.length > 0, idlist }
  }),

  updAnsNew: signedIn((context, { masterId, keys, qlist }) => {
    const { store, asker } = context
    const campaign = store.get(Campaigns, masterId)
    const target = askedBy(context, campaign).find(({ _id, type }) => _id === keys.id && type === keys.type)
    if (!campaign || !target) throw new Refused()
    const shut = whyShut(campaign)
    if (shut) throw wrong(shut)

    for (const item of qlist) {
      const own = answersFor(store, campaign, target._id).find(answer => answer.aid === asker.userId)
      if (campaign.ansOnce && own && hasAnswered(own, item.id))
        throw wrong(`You have answered this for ${target.name} already.`)
      keepAnswer(store, campaign, asker.userId!, target._id, [accepted(store, campaign, item)])
    }
  }),
}

/** The answer as it is kept, if it is one to a question of this campaign. */
function accepted(store: Records, campaign: CampaignMain, { id, ans = '' }: Item): Item {
  if (campaign.campaignType === 'memo' && id === campaign._id) return { id }
  const question = questionsOf(store, campaign).find(each => each._id === id)
  if (!question) throw wrong('The campaign has no such question.')
  if (!isAnswerTo(question, ans)) throw wrong('This is no answer to the question.')
  return { id, ans: isChoice(question) ? tidyChoice(ans) : ans.trim() }
}

/** In place of what the same account said to the same questions before. */
export function keepAnswer(store: Records, of: CampaignMain, aid: string, id: string, items: Item[], dt = new Date()) {
  const _id = [of._id, id, aid].join('-')
  const before = store.get(CampaignAnswers, _id)
  const others = before?.qlist.filter(old => items.every(item => item.id !== old.id)) ?? []
  const qlist = [...others, ...items.map(item => ({ ...item, dt }))]
  store.put(CampaignAnswers, { ...before, _id, schoolId: of.schoolId, parentId: of._id, aid, id, qlist })
  markDone(store, of, id, dt)
}

/** Both parents answer for the same child, each in a record of their own. */
const answersFor = (store: Records, { _id: parentId }: CampaignMain, id: string) =>
  store.find(CampaignAnswers, { parentId, id })

function markDone(store: Records, of: CampaignMain, id: string, dt = new Date()) {
  const given = answersFor(store, of, id)
  const marked = given.find(answer => answer.doneDt)
  const isDone = isWhole(store, of, given)
  if (isDone && !marked) store.update(CampaignAnswers, given.at(-1)!._id, { set: { doneDt: dt } })
  if (marked && !isDone) store.update(CampaignAnswers, marked._id, { unset: ['doneDt'] })
}

/** What an account has said for a child binds nobody while it has no access to the child: the family is asked anew. */
export function followAccess(store: Records, role: UsrRole | undefined, before: UsrRole | undefined) {
  if (before) turn(store, before, studentsLost(before, role), CampaignAnswers, LapsedAnswers)
  if (role) turn(store, role, studentsLost(role, before), LapsedAnswers, CampaignAnswers)
}

type Answers = typeof CampaignAnswers | typeof LapsedAnswers

/** What was said before a child left the school, or in a campaign that is over, stays said. */
function turn(store: Records, { userId: aid, schoolId }: UsrRole, lost: string[], from: Answers, to: Answers) {
  const students = lost.filter(id => store.get(Students, id)?.status)
  if (!students.length) return
  for (const campaign of store.find(Campaigns, { schoolId, status: 'progress' }).filter(each => !asksNoMore(each)))
    for (const { doctype: _, ...answer } of store.find(from, { parentId: campaign._id, aid, id: { $in: students } })) {
      store.remove(from, answer._id)
      store.put(to, answer)
      markDone(store, campaign, answer.id)
    }
}

/** A response says something, and leaves out only what may stay empty: a remark, or boxes of which none is ticked. */
function isWhole(store: Records, campaign: CampaignMain, given: CampaignAnswer[]) {
  const isAnswered = (id: string) => given.some(answer => hasAnswered(answer, id))
  const questions = questionsOf(store, campaign)
  return (
    [campaign, ...questions].some(({ _id }) => isAnswered(_id)) &&
    questions.every(question => isAnswered(question._id) || isAnswerTo(question, ''))
  )
}

export const publications: Publishers = {
  camplistopen: signedIn(context => {
    const running = context.store.find(Campaigns, { status: 'progress' })
    const open = running.filter(each => askedBy(context, each).some(target => !target.done))
    return [records(Campaigns, { _id: { $in: open.map(each => each._id) } })]
  }),
  camponeu: signedIn(({ asker }, id) => [
    records(Campaigns, { _id: id }),
    records(CampaignQuestions, { parentId: id }),
    records(CampaignAnswers, { parentId: id, aid: asker.userId }),
  ]),
}
