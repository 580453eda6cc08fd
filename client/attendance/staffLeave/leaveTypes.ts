import { LeaveTypes, thisYear } from '../../../contract/attendance/staffLeave.ts'
import { master } from '../../kit/masters/master.ts'

export const leaveTypes = master(LeaveTypes, {
  create: { title: 'Create Leave Type', start: { leaveYear: thisYear(), autoInclude: false } },
  update: { fields: ['desc', 'leaveYear', 'numberOfLeave', 'autoInclude'] },
  deleted: 'Leave Type has been deleted.',
})
