import type { RoleList } from '../accounts/user.ts'
import type { Selector } from '../query.ts'
import type { CampaignMain, CampaignTarget } from './campaign.ts'

/** As whom a campaign can ask a person: as a student, for the children, or as an employee. */
const askedAs = (lists: RoleList | undefined): Record<CampaignTarget['type'], string[]> => ({
  Student: (lists?.student && lists.stdlistKey) || [],
  Guardian: (lists?.parent && lists.stdlistKey) || [],
  Staff: lists?.empIdf ? [lists.empIdf] : [],
})

/** Those entries of a campaign's list of targets that stand for a person. */
export function ownTargets({ targetList = [] }: CampaignMain, lists: RoleList | undefined) {
  const asked = askedAs(lists)
  return targetList.filter(({ type, _id }) => asked[type].includes(_id))
}

/** Campaigns in progress to which a person has yet to respond. */
export const toRespond = (lists: RoleList | undefined): Selector<CampaignMain> => ({
  doctype: 'Main',
  status: 'progress',
  $or: Object.entries(askedAs(lists)).map(([type, ids]) => ({
    targetList: { $elemMatch: { type: type as CampaignTarget['type'], _id: { $in: ids }, done: { $ne: true } } },
  })),
})
