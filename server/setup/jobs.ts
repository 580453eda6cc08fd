/*
 * Runs bulk work when called: rebuilding the lists of mobile numbers and of roles, clearing
 * used-up access codes, and reminding people of unread messages and of messages to approve. One
 * job works on a single school for its admin; the others go through the records of all schools
 * with `everything`. Both reminders count per person first and send nothing for a count of zero.
 */
import { Accounts, RoleRecords } from '../../contract/accounts/kinds.ts'
import { mayApprove } from '../../contract/messages/approval.ts'
import { Notices, WaitingMessages } from '../../contract/messages/kinds.ts'
import { isOfMessage } from '../../contract/messages/ofMessage.ts'
import { SmsReceivers, Students } from '../../contract/people/kinds.ts'
import { familyReach } from '../../contract/people/reach.ts'
import { Schools } from '../../contract/setup/kinds.ts'
import { groupBy } from '../../contract/sums.ts'
import { counted } from '../../contract/words.ts'
import { rebuildRoleList } from '../accounts/roleLists.ts'
import { notify, push } from '../core/outgoing/notify.ts'
import type { Records } from '../core/records/records.ts'
import { type Handlers, inPlaceOf, only, superAdmin } from '../core/rights/access.ts'
import { seen } from '../core/rights/reads.ts'
import { servicesOf, usable } from '../core/signIn/passwords.ts'

/** Work on all records of a school, which its office starts, and on those of all schools, which the operator does. */

function gatherNumbers(store: Records, schoolId: string) {
  // The old entries go first. Otherwise a student who has become inactive or no longer has a
  // number would stay on the list, as the loop below only writes those who have one.
  for (const { _id } of store.find(SmsReceivers, { schoolId })) store.remove(SmsReceivers, _id)
  for (const student of store.find(Students, { schoolID: schoolId, status: true })) {
    const { _id, studentName } = student
    const mobileNos = familyReach(student).mobiles
    if (mobileNos.length) store.put(SmsReceivers, { _id, schoolId, studentName, mobileNos })
  }
}

/**
 * `$ne` also matches schools that have no `blocked` field at all.
 */
const openSchools = (store: Records) => store.find(Schools, { blocked: { $ne: true } })

export const methods: Handlers = {
  createNotificationListSklOn: only(['admin'])(({ store }, schoolId) => gatherNumbers(store, schoolId)),

  createNotificationList: superAdmin(({ everything }) => {
    // Covers blocked schools as well, unlike the two reminders.
    for (const school of everything.find(Schools)) gatherNumbers(everything, school._id)
  }),

  cleanAccessCode: superAdmin(({ everything }) => {
    for (const user of everything.find(Accounts)) {
      const { access } = servicesOf(user)
      // Removes the whole entry, and only when none of its codes is usable. While one still is,
      // the entry stays untouched.
      if (access && !usable(access).length) everything.update(Accounts, user._id, { unset: ['services.access'] })
    }
  }),

  pushMsg: superAdmin(context => {
    const { everything } = context
    for (const { _id: schoolId, schoolName = schoolId } of openSchools(everything)) {
      const unread = everything.find(Notices, { schoolId, read: false }).filter(isOfMessage)
      for (const [to, notices] of groupBy(unread, notice => notice.userId)) {
        // Counts with the rights of the person who gets the push and not those of the caller, so a
        // notice that this reader may not see adds nothing to the number.
        const reader = inPlaceOf(context, to)
        const count = notices.filter(notice => seen(reader, Notices.cache, notice)).length
        if (count) push(everything, [to], schoolName, `You have ${counted(count, 'unread message')}.`)
      }
    }
  }),

  pushForApproval: superAdmin(({ everything }) => {
    for (const { _id: schoolId } of openSchools(everything)) {
      const waiting = everything.find(WaitingMessages, { school: schoolId, status: { $ne: 'Rejected' } })
      // Reads the roles of a school only if something waits there. Each role then counts just the
      // messages that it may approve itself.
      for (const role of waiting.length ? everything.find(RoleRecords, { schoolId }) : []) {
        const count = waiting.filter(message => mayApprove(role, message)).length
        if (count)
          notify(everything, [role.userId], {
            schoolId,
            text: `To approve: ${counted(count, 'message')}.`,
            opens: { page: 'approval' },
          })
      }
    }
  }),

  migOnce: superAdmin(({ everything }) => {
    // Goes through the roles of every school, blocked or not.
    for (const role of everything.find(RoleRecords)) rebuildRoleList(everything, role)
  }),
}
