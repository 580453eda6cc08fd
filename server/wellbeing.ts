/*
 * Works out which running campaigns ask a person now and keeps that list on the person's profile.
 * The signed-in call returns nothing itself: it refreshes the profile, where the result is found.
 */
import { isDeepStrictEqual } from 'node:util'
import type { OpenCampaigns, UsrRole } from '../contract/records/user.ts'
import type { WellbeingMethods } from '../contract/wellbeing.ts'
import { type Handlers, signedIn } from './core/access.ts'
import type { Records } from './core/store.ts'

export const methods: Handlers<WellbeingMethods> = {
  chkcampPresent: signedIn(({ everything, asker }) => {
    if (asker.role) refreshCampaigns(everything, asker.role)
  }),
}

/** Lists on a person's profile the campaigns that ask this person now. */
export function refreshCampaigns(store: Records, role: UsrRole) {
  const user = store.get('Users', role.userId)
  const camp = openCampaigns(store, role)
  // Writes only when the list has changed, so repeated calls leave the record alone.
  if (user && !isDeepStrictEqual(user.profile?.camp, camp))
    store.update('Users', user._id, { set: { 'profile.camp': camp } })
}

function openCampaigns(store: Records, { schoolId, alist }: UsrRole): OpenCampaigns {
  const now = new Date()
  const lists = alist?.addInfo
  // Ids by kind of target. A person may be asked as student, guardian and staff at once; a missing
  // flag gives an empty list.
  const asked = {
    Student: lists?.student ? lists.stdlistKey : [],
    Guardian: lists?.parent ? lists.stdlistKey : [],
    Staff: lists?.empIdf ? [lists.empIdf] : [],
  }
  const clist = store
    .find('Campaign', { doctype: 'Main', schoolId, status: 'progress' }, { sort: { stDate: -1 } })
    .filter(({ stDate, enDate }) => !(stDate && stDate > now) && !(enDate && enDate < now))
    .flatMap(({ _id: id, campaignDesc, campaignType, stDate, enDate, targetList = [] }) => {
      const mine = targetList.filter(target => asked[target.type]?.includes(target._id))
      // every is true for an empty list too, but a campaign without a target for this person is
      // dropped in the next line. With two targets and one done, the status is In Progress.
      const status = mine.every(target => target.done) ? 'Completed' : 'In Progress'
      return mine.length ? [{ id, campaignDesc, campaignType, stDate, enDate, status }] : []
    })
  return { show: clist.length > 0, clist }
}
