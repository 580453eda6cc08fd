/*
 * Decides who may read and write campaigns, their questions and answers, and what an asker sees of
 * the campaigns meant for him. For people who aren't campaigners nearly everything rests on
 * `askedBy`: without a target of their own in a campaign, they read neither it nor its questions.
 * A campaign is free to change during its preparation, is bound more tightly after the launch, and
 * most tightly once an answer exists. Derived fields are worked out for the asker on reading.
 */
import { Accounts } from '../../../contract/accounts/kinds.ts'
import { Classes } from '../../../contract/classes/kinds.ts'
import { today } from '../../../contract/days.ts'
import {
  type CampaignMain,
  type CampaignTarget,
  campaigners,
  datesProblem,
  runsOn,
  whyShut,
} from '../../../contract/wellbeing/campaign.ts'
import { CampaignAnswers, CampaignQuestions, Campaigns } from '../../../contract/wellbeing/kinds.ts'
import { questionProblem, surplusOptions } from '../../../contract/wellbeing/question.ts'
import { renameNews } from '../../core/outgoing/told.ts'
import type { Records } from '../../core/records/records.ts'
import { type Context, once, refuseFor, wrong } from '../../core/rights/access.ts'
import { rule } from '../../core/rights/rules.ts'
import { created, modified } from '../../core/rights/writer.ts'
import { isClosed, ownTargetsOf, targetsOf, tellThatItIsGivenUp } from './audience.ts'

/**
 * Kept per context and keyed by the campaign object, not its id, so another object for the same
 * campaign is looked up anew. The weak keys let unused campaigns go.
 */
const known = once(() => new WeakMap<CampaignMain, CampaignTarget[]>())

/** As whom the asker is asked by a campaign: as nobody before it is launched. */
export function askedBy(context: Context, campaign: CampaignMain | undefined) {
  // A question whose campaign is gone arrives here as `undefined`; it then asks nobody, and so
  // can't be read through this rule.
  if (!campaign || campaign.status === 'preparation') return []
  const { store, asker } = context
  // An empty list is remembered too, since `??` passes over nothing but a missing entry.
  const own = known(context).get(campaign) ?? ownTargetsOf(store, campaign, asker.role?.alist?.addInfo)
  known(context).set(campaign, own)
  return own
}

/** Whether a campaign waits for the asker: for an answer that hasn't been given, and can be. */
export const awaits = (context: Context, campaign: CampaignMain) =>
  !whyShut(campaign) && askedBy(context, campaign).some(target => !target.done)

/** The campaigns that ask the asker, or a child of his, or have asked them. */
function campaignsFor(context: Context) {
  // Sorted downwards, `progress` comes before `complete`, and within each the latest first day
  // leads.
  const clist = context.store
    .find(Campaigns, { status: { $in: ['progress', 'complete'] } }, { sort: { status: -1, stDate: -1 } })
    .flatMap(campaign => (runsOn({ stDate: campaign.stDate }, today()) && entryFor(context, campaign)) || [])
  return { show: clist.length > 0, clist }
}

/**
 * Gives `undefined` where the asker isn't asked, which the `|| []` of the caller turns into no
 * entry.
 */
function entryFor(context: Context, campaign: CampaignMain) {
  const mine = askedBy(context, campaign)
  if (!mine.length) return undefined
  const { _id: id, campaignDesc, campaignType, stDate, enDate } = campaign
  // Having responded outweighs the closing. With two children and one answer the entry reads “In
  // Progress” while the campaign is open and “Closed” afterwards; with both answers it reads
  // “Completed” in either case.
  const status = mine.every(target => target.done) ? 'Completed' : whyShut(campaign) ? 'Closed' : 'In Progress'
  return { id, campaignDesc, campaignType, status, ...(stDate && { stDate }), ...(enDate && { enDate }) }
}

/** A memo asks nothing, whatever was prepared while it was a survey. */
export const questionsOf = (store: Records, { _id: parentId, campaignType }: CampaignMain) =>
  campaignType === 'memo' ? [] : store.find(CampaignQuestions, { parentId }, { sort: { sequence: 1, creationDate: 1 } })

/** What people read before they respond. */
const wording = ['campaignDesc', 'inviteMailBody', 'firstMailBody'] as const

function checkCampaign({ store }: Context, campaign: CampaignMain, before: CampaignMain | undefined) {
  const problem = datesProblem(campaign)
  if (problem) throw wrong(problem)
  // Just the newly added classes are looked up: going from A to A and B checks B. A class chosen
  // earlier can't block a later change, even if it has since gone. An unknown id finds no school
  // and is refused.
  const added = campaign.msgClass?.filter(id => !before?.msgClass?.includes(id)) ?? []
  if (added.some(id => store.get(Classes, id)?.schoolID !== campaign.schoolId))
    throw wrong('The school has no such class.')
  // What follows binds launched campaigns only; a new one has no `before`.
  if (!before || before.status === 'preparation') return
  // Refused in both directions, answered or not. A change between survey and consent passes here
  // and is stopped below once there is an answer.
  if ((campaign.campaignType === 'memo') !== (before.campaignType === 'memo'))
    throw wrong("After the launch a campaign can't become a memo, nor cease to be one.")
  // A single answer record is enough, whether or not it is marked as done.
  const isAnswered = !!store.first(CampaignAnswers, { parentId: before._id })
  // The answers to a survey were given namelessly, and the report of a consent names everybody.
  if (campaign.campaignType !== before.campaignType && isAnswered)
    throw wrong("The type can't be changed once somebody has answered. Clone the campaign instead.")
  // A survey may still have its wording changed; for a consent or a memo, people have agreed to
  // exactly these words.
  if (campaign.campaignType !== 'survey' && isAnswered && wording.some(field => campaign[field] !== before[field]))
    throw wrong(
      "Description, cover note and request note can't be changed once somebody has answered. Clone it instead.",
    )
  // A closed campaign is included because its list of targets has been written down and would no
  // longer fit another target.
  if (campaign.target !== before.target && (isAnswered || isClosed(before)))
    throw wrong("The target can't be changed once somebody has answered or the campaign is over. Clone it instead.")
}

/**
 * The classes and the reminder text are left out here and added for campaigners below.
 */
const toTheAsked = [
  'campaignDesc',
  'campaignType',
  'status',
  'inviteMailBody',
  'firstMailBody',
  'stDate',
  'enDate',
  'ansOnce',
  'target',
  'targetList',
  'surveyQ',
  'creationDate',
  'creationBy',
] as const

export const rules = [
  rule(Accounts, {
    derived: {
      // The campaigns are added to the asker's own profile alone; other accounts that he can read
      // keep theirs as stored.
      profile: (context, { _id, profile }) =>
        context.asker.role && _id === context.asker.userId ? { ...profile, camp: campaignsFor(context) } : profile,
    },
  }),

  rule(Campaigns, {
    read: [
      {
        who: 'signedIn',
        // During the preparation `askedBy` gives nobody, so a draft stays hidden from those whom
        // it is going to ask.
        if: (context, campaign) => askedBy(context, campaign).length > 0,
        fields: toTheAsked,
      },
      {
        who: campaigners,
        fields: [...toTheAsked, 'reminderMailBody', 'msgClass', 'creationId', 'modiDate', 'modiId', 'modiBy'],
      },
    ],
    derived: {
      surveyQ: ({ store }, campaign) => questionsOf(store, campaign).map(({ _id: id }) => ({ id })),
      // People who are asked get their own targets, so that a parent doesn't see who else is asked
      // or has responded. Campaigners get the whole list, even when they are asked themselves.
      targetList: (context, campaign) =>
        context.is(campaigners) ? targetsOf(context.store, campaign) : askedBy(context, campaign),
    },
    write: campaigners,
    check: checkCampaign,
    // The status comes after the other stamps and applies to new records only, so a campaign can't
    // be created as already running.
    stamp: (context, _, before) => ({
      ...(!before && { ...created(context), status: 'preparation' as const }),
      ...modified(context),
    }),
    // On a removal `campaign` is missing, on a creation `before` is.
    follow: ({ store, everything }, campaign, before, meant) => {
      if (before?.status === 'progress') {
        // Removing a running campaign is told like giving it up, unless the removal was meant as a
        // `change`. Other saves while it runs pass the old and the new description on, so that
        // earlier news can follow a new name.
        if (campaign?.status === 'abandon' || (!campaign && meant !== 'change')) tellThatItIsGivenUp(everything, before)
        else if (campaign) renameNews(everything, before._id, before.campaignDesc, campaign.campaignDesc)
      }
      // Nothing may be left that points to a removed campaign. `before` must exist here, since
      // there was something to remove.
      if (!campaign)
        for (const { _id } of store.find('Campaign', { parentId: before!._id })) store.remove('Campaign', _id)
    },
  }),

  rule(CampaignQuestions, {
    read: [
      { who: campaigners },
      {
        who: 'signedIn',
        if: (context, { parentId }) => askedBy(context, context.store.get(Campaigns, parentId)).length > 0,
      },
    ],
    write: [
      {
        who: campaigners,
        // Once the campaign has left its preparation, no question can be added, changed or
        // removed. The school is matched as well, so a question can't be filed under another
        // school's campaign.
        if: ({ store }, { parentId, schoolId }) =>
          !!store.first(Campaigns, { _id: parentId, schoolId, status: 'preparation' }),
      },
    ],
    fixed: ['parentId'],
    check: ({ store }, question, before) => {
      refuseFor(questionProblem(question, before, store.find(CampaignQuestions, { parentId: question.parentId })))
    },
    // A surplus option that still holds a text is cleared by setting it to `undefined`; empty ones
    // are left alone. The code is capitalised last, so `agree` is stored as `AGREE`.
    stamp: (context, question, before) => ({
      ...(!before && created(context)),
      ...modified(context),
      ...Object.fromEntries(surplusOptions(question).flatMap(field => (question[field] ? [[field, undefined]] : []))),
      questionCode: question.questionCode.toUpperCase(),
    }),
  }),

  rule(CampaignAnswers, { read: [{ who: 'signedIn', if: ({ asker }, { aid }) => aid === asker.userId }] }),
]
