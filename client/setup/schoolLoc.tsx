/*
 * Keeps the school's locations, each with its department and receiver. Whenever a department is
 * entered, on create or update, its description is looked up in the schlDept pick list and stamped
 * into the record beside the id. The refuse check relies on that description to tell an unknown
 * department.
 */
import { MapPin } from 'lucide-preact'
import { Locations, noDepartment, receiverProblem } from '../../contract/setup/masters.ts'
import { pickList } from '../core/school/pickLists.ts'
import { MasterList } from '../kit/masters/MasterList.tsx'
import { master } from '../kit/masters/master.ts'

const department = (id: unknown) => pickList('schlDept').find(({ value }) => value === id)
/**
 * Without a deptId among the entered values nothing is stamped. With one, the description follows
 * it: the label if the list has the id, null if not, so no old description stays beside a new id.
 */
const stamp = (entered: { deptId?: unknown }) =>
  'deptId' in entered ? { deptDesc: department(entered.deptId)?.label ?? null } : {}

const locations = master(Locations, {
  create: { title: 'Create Location Entry', start: { sensitive: 'N' }, stamp },
  update: {
    title: 'Update Location Entry',
    // Code and description are not among the fields to change, so this line tells which location
    // is open.
    above: ({ code, desc }) => `Location : ${code} ${desc}`,
    fields: ['sensitive', 'recvId', 'deptId'],
    stamp,
  },
  // An id without a description means that the pick list had no such department; having no
  // department at all is allowed. The receiver is checked against the other locations.
  refuse: (location, others) => ({
    deptId: location.deptId && !location.deptDesc ? noDepartment : undefined,
    recvId: receiverProblem(location, others),
  }),
  deleted: 'Location has been deleted.',
})

/** The places of the school, and the receivers that stand there. */
export default function SchoolLoc() {
  return (
    <MasterList
      of={locations}
      title="Location List"
      icon={MapPin}
      add="Add Location"
      columns={[
        ['Location Code', ({ code }) => code],
        ['Location Description', ({ desc }) => desc],
        ['Sensitive Location', ({ sensitive }) => sensitive],
        ['Department', ({ deptDesc }) => deptDesc],
        ['Receiver Id', ({ recvId }) => recvId],
      ]}
    />
  )
}
