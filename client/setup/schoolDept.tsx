/*
 * Keeps the list of the school's departments, shown by code and description. The settings in
 * `departments` are made once from the Departments contract, and MasterList draws the page from
 * them.
 */
import { Network } from 'lucide-preact'
import { Departments } from '../../contract/setup/masters.ts'
import { MasterList } from '../kit/masters/MasterList.tsx'
import { master } from '../kit/masters/master.ts'

/**
 * There are no settings for updates here, so changing an entry goes by what master does without
 * them.
 */
const departments = master(Departments, {
  create: { title: 'Create Department' },
  deleted: 'Department has been deleted.',
})

/** The school's departments, to which employees and locations belong. */
export default function SchoolDept() {
  return (
    <MasterList
      of={departments}
      title="Department List"
      icon={Network}
      add="Add Department"
      columns={[
        ['Department Code', ({ code }) => code],
        ['Department Description', ({ desc }) => desc],
      ]}
    />
  )
}
