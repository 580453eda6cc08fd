import { groupBy } from '../../../contract/sums.ts'
import type { CampaignTarget } from '../../../contract/wellbeing/campaign.ts'

/** The targets of each group. Groups whose name is a whole number come first, by size, as an object lists its names. */
export function groupsOf(targets: readonly CampaignTarget[]) {
  const memberships = targets.flatMap(target => [...new Set(target.classes)].map(name => ({ name, target })))
  return Object.entries(Object.fromEntries(groupBy(memberships, membership => membership.name))).map(
    ([name, members]) => ({ name, targets: members.map(member => member.target) }),
  )
}
