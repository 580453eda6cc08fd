/*
 * Shows an employee's postings, newest first, above which a new one can be entered. The table
 * reads from the TeacherDetail cache, which the getDeptLoc subscription is asked to fill for the
 * same employee, and saving goes through a call to the service and not through the cache.
 */
import { Plus } from 'lucide-preact'
import { dayOf, formatDay } from '../../../contract/days.ts'
import { EmpDeptLocSchema } from '../../../contract/people/office.ts'
import { state } from '../../core/person/state.ts'
import { ldatet } from '../../core/school/helpers.ts'
import { TeacherDetail } from '../../core/service/caches.ts'
import { call } from '../../core/service/connection.ts'
import { useSubscription } from '../../core/service/subscriptions.ts'
import { FormButton } from '../../kit/form/FormDialog.tsx'
import { Card } from '../../kit/Page.tsx'
import { Arrived } from '../../kit/states.tsx'
import { Table } from '../../kit/Table.tsx'

/** In which department and where an employee has worked. */
export function DeptDetails({ rid }: { rid: string }) {
  const asked = useSubscription('getDeptLoc', rid)
  // Sorted by start day, descending. The same rows serve the table and the search for an earlier
  // posting when saving.
  const postings = TeacherDetail.find({ id: rid }, { sort: { sDt: -1 } })
  return (
    <Card title="Associated Department/Location">
      <FormButton
        label="Add Location and Department"
        icon={Plus}
        look="soft"
        class="mb-3"
        title="Department/Location Update"
        schema={EmpDeptLocSchema}
        stamp={{ id: rid, schoolID: state.school }}
        save={posting => {
          // Looks for a posting that starts on the very day entered, and sends its department and
          // location along as the third argument. If one with department D1 already starts on that
          // day, D1 goes with the new values; if no posting starts then, both fields are
          // undefined. The day is made with dayOf first because sDt is compared in that form.
          const { deptId, locId } = postings.find(each => each.sDt === dayOf(posting.dt)) ?? {}
          return call('addStaffDeptLoc', posting, { deptId, locId })
        }}
      />
      <Arrived of={asked}>
        <Table
          rows={postings}
          empty="No Data"
          columns={[
            ['Name', each => each.idName],
            ['Department Id', each => each.deptId],
            ['Department Desc', each => each.deptDesc],
            ['Location Id', each => each.locId],
            ['Location Desc', each => each.locDesc],
            ['Valid From', each => formatDay(each.sDt)],
            ['Valid To', each => formatDay(each.eDt)],
            ['Active', each => each.active],
            ['Updated At', each => ldatet(each.upDt)],
          ]}
        />
      </Arrived>
    </Card>
  )
}
