import type { RoleList } from '../../../contract/accounts/user.ts'
import type { CampaignAnswer, CampaignMain, CampaignTarget } from '../../../contract/wellbeing/campaign.ts'
import { CampaignAnswers } from '../../../contract/wellbeing/kinds.ts'
import { ownTargets } from '../../../contract/wellbeing/targets.ts'
import type { Records } from '../../core/records/records.ts'

/**
 * Who has responded. While a campaign runs, that stands on the answers and is put into its list of targets on reading: the
 * list has thousands of entries, and everybody whom it asks would hear of each change to it. The closing writes it down.
 */

type Asking = Pick<CampaignMain, '_id' | 'status' | 'targetList'>

/** Everybody whom a campaign asks, as they stand now. */
export function allResponses(store: Records, { _id, status, targetList = [] }: Asking) {
  if (status !== 'progress') return targetList
  return marked(targetList, store.find(CampaignAnswers, { parentId: _id, doneDt: { $exists: true } }))
}

/** Those of them that stand for one person. */
export function ownResponses(store: Records, campaign: CampaignMain, lists: RoleList | undefined) {
  const own = ownTargets(campaign, lists)
  if (campaign.status !== 'progress') return own
  return marked(
    own,
    own.flatMap(target => answersFor(store, campaign, target)),
  )
}

/** Both parents answer for the same child, each in a record of their own. */
export const answersFor = (store: Records, campaign: CampaignMain, target: CampaignTarget) =>
  store.find(CampaignAnswers, { parentId: campaign._id, id: target._id })

function marked(targets: CampaignTarget[], answers: CampaignAnswer[]) {
  const done = new Map(answers.flatMap(({ id, doneDt }) => (doneDt ? [[id, doneDt]] : [])))
  return targets.map(target =>
    done.has(target._id) ? { ...target, done: true, doneDt: done.get(target._id) } : target,
  )
}
