import type { RoleList } from '../accounts/user.ts'
import { groupBy } from '../sums.ts'
import type { CampaignMain, CampaignTarget } from './campaign.ts'

/** As whom a campaign can ask a person: as a student, for the children, or as an employee. */
export const askedAs = (lists: RoleList | undefined): Record<CampaignTarget['type'], string[]> => ({
  Student: (lists?.student && lists.stdlistKey) || [],
  Guardian: (lists?.parent && lists.stdlistKey) || [],
  Staff: lists?.empIdf ? [lists.empIdf] : [],
})

/** A list of thousands is looked through once, not once for each of them. */
const byId = new WeakMap<CampaignTarget[], Map<string, CampaignTarget[]>>()

/** Those entries of a campaign's list of targets that stand for a person. */
export function ownTargets({ targetList = [] }: CampaignMain, lists: RoleList | undefined) {
  const targets = byId.get(targetList) ?? groupBy(targetList, target => target._id)
  byId.set(targetList, targets)
  return Object.entries(askedAs(lists)).flatMap(([type, ids]) =>
    ids.flatMap(id => targets.get(id) ?? []).filter(target => target.type === type),
  )
}

/** Whether a campaign is in progress, and a person has yet to respond to it. */
export const awaits = (campaign: CampaignMain, lists: RoleList | undefined) =>
  campaign.status === 'progress' && ownTargets(campaign, lists).some(target => !target.done)
