/*
 * Lets campaigners create, launch, remind, clone and report on campaigns, and feeds them the live
 * records they work with. Handlers take the campaign from the store by its id and work out whom it
 * asks through `targetsOf`. A campaign has to be launched by `campLaunch` before
 * `campaignReminder` accepts it. The step that closes it also writes its list of targets into the
 * record, which `reportOn` and the readers then rely on.
 */
import { Accounts } from '../../../contract/accounts/kinds.ts'
import { Classes } from '../../../contract/classes/kinds.ts'
import { classLabel } from '../../../contract/classes/names.ts'
import { today } from '../../../contract/days.ts'
import { noticePages } from '../../../contract/messages/notice.ts'
import {
  campaigners,
  campaignSteps,
  hasEnded,
  notBegun,
  runsOn,
  whyShut,
} from '../../../contract/wellbeing/campaign.ts'
import { CampaignQuestions, Campaigns } from '../../../contract/wellbeing/kinds.ts'
import { counted } from '../../../contract/words.ts'
import { confirmedIn } from '../../accounts/credentials.ts'
import { html, paragraph, richText } from '../../core/outgoing/markup.ts'
import { notify, toldOf } from '../../core/outgoing/notify.ts'
import { send } from '../../core/outgoing/outbox.ts'
import { type Handlers, only, wrong } from '../../core/rights/access.ts'
import { takeStep } from '../../core/rights/steps.ts'
import { created, modified } from '../../core/rights/writer.ts'
import { insert } from '../../core/rights/writes.ts'
import { type Publishers, records } from '../../core/wire/live.ts'
import { address } from '../../settings.ts'
import { accountsOf, isClosed, targetsOf } from './audience.ts'
import { reportOn } from './report.ts'
import { questionsOf } from './rules.ts'

const campaigner = only(campaigners)

/**
 * Keyed by the `type` that a reminder call passes: `body` names the campaign field that holds the
 * text, `lead` opens the subject. `as const` keeps the field names literal, so that they can index
 * a campaign.
 */
const notes = {
  First: { body: 'firstMailBody', lead: 'Please respond' },
  Remind: { body: 'reminderMailBody', lead: 'Reminder' },
} as const

/**
 * Where a handler is prefixed with `void`, the caller gets no result back, only the refusal if one
 * is thrown.
 */
export const methods: Handlers = {
  addCamp: campaigner((context, campaign) => void insert(context, Campaigns, campaign)),

  campLaunch: campaigner((context, id, step) => {
    const { store, asker } = context
    const campaign = store.need(Campaigns, id)
    const status = takeStep(campaignSteps, step, campaign.status, asker.roles ?? [])
    // Worked out from the campaign as it stood before the step, so a closing still finds who has
    // responded while it was running.
    const targetList = targetsOf(store, campaign)
    if (status === 'progress') {
      const asks = campaign.campaignType !== 'memo'
      const closed = store.find(Classes, { _id: { $in: campaign.msgClass ?? [] }, status: { $ne: true } })
      if (closed.length)
        throw wrong(
          `The campaign asks closed classes: ${closed.map(classLabel).join(', ')}. Choose others with “Edit”.`,
        )
      if (!targetList.length) throw wrong('The campaign asks nobody: there is nobody in its classes.')
      // A memo has no questions and may be launched after its last day, so it skips this check and
      // the next.
      if (asks && !questionsOf(store, campaign).length) throw wrong('The campaign has no question yet.')
      if (asks && hasEnded(campaign)) throw wrong('The end date has passed. Choose a later one first.')
    }
    // What was given up before its launch has never asked anybody.
    const isUnseen = campaign.status === 'preparation' && status === 'abandon'
    // Spreading `false` adds nothing, so the list is written on a closing step alone. From
    // `progress` to `complete` it holds the targets with their marks; from `preparation` to
    // `abandon` it is empty.
    const closing = isClosed({ status }) && { targetList: isUnseen ? [] : targetList }
    store.update(Campaigns, id, { set: { status, ...closing, ...modified(context) } })
  }),

  campaignReminder: campaigner(({ store, school }, schoolId, id, type) => {
    const campaign = store.need(Campaigns, id)
    if (campaign.status !== 'progress') throw wrong('Notes are sent only while a campaign is in progress.')
    // Until its first day a memo stands in nobody's list either.
    const shut = runsOn({ stDate: campaign.stDate }, today()) ? whyShut(campaign) : notBegun
    // A first day of tomorrow gives `notBegun`; from the first day on, the reason is whatever
    // `whyShut` finds, and none means that the note may go out.
    if (shut) throw wrong(shut)
    // One target can stand for several accounts, as a child does for both parents. The reply at
    // the end therefore counts targets, not accounts.
    const targets = targetsOf(store, campaign).filter(target => !target.done)
    const accounts = targets.flatMap(target => accountsOf(store, target))
    if (!accounts.length) throw wrong('Nobody who can sign in is left to be asked.')
    const subject = `${notes[type].lead}: ${campaign.campaignDesc}`
    const told = notify(store, accounts, {
      schoolId,
      text: subject,
      opens: { page: 'campaign', record: id },
      about: { cache: Campaigns.cache, id },
    })
    const to = accounts.flatMap(userId => confirmedIn(store.get(Accounts, userId)?.emails))
    // The page pattern has `:record` as its placeholder; the id is encoded because it becomes part
    // of a web address.
    const where = `${school().schoolName}: ${address()}${noticePages.campaign.replace(':record', encodeURIComponent(id))}`
    const body = html`${richText(campaign[notes[type].body])}${paragraph(where)}`
    const mailed = send(store, { by: 'mail', to, subject, body })
    // One way of reaching people is enough. The call fails only when neither a notice nor a mail
    // has gone to anybody.
    if (!told && !mailed) throw wrong('None of these people is signed in, or has a mail address. Nothing was sent.')
    return `${toldOf(told)} It went to ${counted(mailed, 'mail address', 'mail addresses')}, for ${targets.length} who are asked.`
  }),

  cloneCampaign: campaigner((context, { mid }) => {
    const { store } = context
    // The copy must not inherit the id or the people asked. The old status does come along, but
    // the stamp for new campaigns sets it back to `preparation`.
    const { _id: _original, targetList: _targets, ...original } = store.need(Campaigns, mid)
    const copy = insert(context, Campaigns, {
      ...original,
      campaignDesc: `Copy of ${original.campaignDesc}`,
    })
    // Made once and shared by the copied questions, whose order is kept by the `sequence` that
    // they bring along.
    const stamps = { ...created(context), ...modified(context) }
    for (const { _id, ...question } of store.find(CampaignQuestions, { parentId: mid }))
      store.put(CampaignQuestions, { ...question, ...stamps, parentId: copy._id })
  }),

  // Whom it asks follows the classes by itself.
  campaignrefresh: campaigner(({ store }, { mid }) => void store.need(Campaigns, mid)),

  creport: campaigner(({ store }, { mid }) => reportOn(store, store.need(Campaigns, mid))),
}

/**
 * The list leaves out the notes and the targets, which can run to thousands of entries. Opening
 * one campaign brings its record together with its questions.
 */
export const publications: Publishers = {
  camplist: campaigner(() => [
    records(
      Campaigns,
      {},
      { fields: ['doctype', 'campaignDesc', 'campaignType', 'status', 'enDate', 'creationDate', 'creationBy'] },
    ),
  ]),
  campone: campaigner((_, id) => [records(Campaigns, { _id: id }), records(CampaignQuestions, { parentId: id })]),
}
