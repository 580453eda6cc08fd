/*
 * Describes how leave types are created, changed and deleted, for the list and the detail page
 * that both take this one master.
 */
import { LeaveTypes } from '../../../contract/attendance/staffLeave.ts'
import { meanings } from '../../../contract/meant.ts'
import { school } from '../../core/person/session.ts'
import { master } from '../../kit/masters/master.ts'

export const leaveTypes = master(LeaveTypes, {
  create: {
    title: 'Create Leave Type',
    // A getter, so the year is looked up whenever start is read; a plain value would stay as it
    // was when the module loaded.
    get start() {
      return { leaveYear: school()?.currYear, autoInclude: false }
    },
  },
  update: {
    fields: ['desc', 'leaveYear', 'numberOfLeave', 'autoInclude'],
    copied: { fields: ['desc', 'leaveYear', 'numberOfLeave'], ...meanings.leaveType },
    looks: { leaveYear: { hint: 'Change it when a new year begins. What employees had in earlier years stays.' } },
  },
  deleted: 'Leave Type has been deleted.',
})
