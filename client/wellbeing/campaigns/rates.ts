import { groupBy } from '../../../contract/sums.ts'
import type { CampaignTarget } from '../../../contract/wellbeing/campaign.ts'

const isWholeNumber = (name: string) => /^(0|[1-9]\d*)$/.test(name)

/** The targets of each group: first the groups whose name is a number, by size, then the others as they come up. */
export function groupsOf(targets: readonly CampaignTarget[]) {
  const memberships = targets.flatMap(target => [...new Set(target.classes)].map(name => ({ name, target })))
  const groups = [...groupBy(memberships, membership => membership.name)].map(([name, members]) => ({
    name,
    targets: members.map(member => member.target),
  }))
  const numbered = groups.filter(({ name }) => isWholeNumber(name)).sort((a, b) => +a.name - +b.name)
  return [...numbered, ...groups.filter(({ name }) => !isWholeNumber(name))]
}
