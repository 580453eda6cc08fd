/*
 * Lets the office pick an employee and then correct the record, note a last working day, add the
 * person to a group or delete the record. TeacherForm loads the lists and reads the choice from
 * state.employee; Chosen lays out the summary, the actions and the tabs for that one person.
 * Changes go either through the Teacher cache or through named calls to the service. Those that
 * create, edit or delete an employee mark the pick lists as outdated once they have succeeded.
 */
import { IdCard, LogOut, Plus, UserPlus } from 'lucide-preact'
import { useMemo } from 'preact/hooks'
import { namesOf } from '../../../contract/classes/years.ts'
import { formatDay } from '../../../contract/days.ts'
import { type Teacher as Employee, officeEdited, SchemasteacherForm } from '../../../contract/people/employee.ts'
import {
  EmpActionSchema,
  type EmployeeAction,
  NewEmployee,
  objectionToEmployee,
} from '../../../contract/people/office.ts'
import { withId } from '../../../contract/words.ts'
import { state } from '../../core/person/state.ts'
import { outdatePickLists } from '../../core/school/pickLists.ts'
import { Teacher } from '../../core/service/caches.ts'
import { call } from '../../core/service/connection.ts'
import { useSubscription } from '../../core/service/subscriptions.ts'
import { Scope } from '../../core/work/entry.ts'
import { DeleteButton } from '../../kit/ActionButton.tsx'
import { Details } from '../../kit/Details.tsx'
import { FormButton } from '../../kit/form/FormDialog.tsx'
import { RecordForm } from '../../kit/form/RecordForm.tsx'
import { Card } from '../../kit/Page.tsx'
import { Tabs } from '../../kit/Tabs.tsx'
import { askActive, askEmployeeLeft } from '../leaving.ts'
import { actionOn, activeClasses, lastDayLooks, Master } from '../Master.tsx'
import { useStillIn } from '../StillIn.tsx'
import { TagDetails } from '../tags/TagDetails.tsx'
import { DeptDetails } from './DeptDetails.tsx'

/** Where the office makes, changes and retires the records of employees. */
export default function TeacherForm() {
  useSubscription('teachers')
  // Nothing in this component reads the classes; they are wanted by activeClasses, which gives the
  // choices when adding somebody to a group.
  useSubscription('classes1')
  // The number in brackets tells apart people with the same name: two called Ann appear as
  // 'Ann(12)' and 'Ann(31)'.
  const people = Teacher.find({ schoolID: state.school }).map(({ _id, teacherName, teacherID }) => ({
    value: _id,
    label: `${teacherName}(${teacherID})`,
  }))
  const employee = Teacher.findOne(state.employee)
  // The key makes Preact build Chosen anew for another employee, so that half-typed entries and
  // the open tab do not carry over from the one before.
  return (
    <Master
      title="Manage Employee"
      icon={IdCard}
      add={<AddTeacher />}
      links={[
        ['Load in Excel format', '/inputdata/0'],
        ['List All', '/repTeacher'],
      ]}
      label="Select Employee"
      people={people}
      by="employee"
    >
      {employee && <Chosen key={employee._id} of={employee} />}
    </Master>
  )
}

/**
 * Kept outside the component so that the form gets the same object at each render; written in
 * place it would be a new one every time.
 */
const active = { status: true }

/**
 * The last working day is asked for only while status is not true, and the form starts with true.
 * The form does not ask for the school, so precheck adds it before looking for an objection, and
 * stamp adds the same one to what is saved. The lookup given to precheck searches the loaded
 * employees. Pick lists are outdated only after the insert has succeeded, since then is skipped on
 * a failure.
 */
const AddTeacher = () => (
  <FormButton
    label="Add Employee"
    icon={Plus}
    title="Create Staff/Employee record"
    schema={NewEmployee}
    looks={{
      teacherID: { label: 'Employee ID (should be unique and cannot be changed after insert)' },
      empID: { label: 'Alternate Id (should be unique)' },
      dol: { when: { status: { $ne: true } } },
    }}
    start={active}
    precheck={entered => objectionToEmployee({ ...entered, schoolID: state.school }, who => Teacher.findOne(who))}
    stamp={{ schoolID: state.school }}
    save={employee => call('insTeacher', employee).then(outdatePickLists)}
    reset={undefined}
    done="Basic Employee record has been inserted, select the Employee to add further details"
    failed="Some problem with Employee record insert! "
  />
)

/**
 * The last working day takes a line only if there is one, and the classes named are the active
 * ones, of whatever type. The tabs are given as functions, so their content is made only when Tabs
 * calls them. Scope ties what is inside to the employee's id.
 */
const Chosen = ({ of }: { of: Employee }) => (
  <Scope of={[of._id]}>
    <Card>
      <Details
        of={[
          ['Teacher Internal Id', of._id],
          ['Teacher Id', of.teacherID],
          ['Teacher Name', of.teacherName],
          ['Status', of.status ? 'Active' : 'Not Active'],
          !!of.dol && ['Last Working Date', formatDay(of.dol)],
          ['Class/Group', namesOf(of.clsList?.filter(each => each.status)).join(', ')],
        ]}
      />
      <Actions of={of} />
    </Card>
    <Tabs
      tabs={[
        ['Basic Details', () => <BasicDetails of={of} />],
        ['Department/Location', () => <DeptDetails rid={of._id} />],
        ['Tags', () => <TagDetails rtype="Staff" rid={of._id} rname={of.teacherName} />],
      ]}
    />
  </Scope>
)

function BasicDetails({ of }: { of: Employee }) {
  const stillIn = useStillIn(of)
  return (
    <Card>
      <RecordForm
        schema={SchemasteacherForm}
        fields={officeEdited}
        record={of}
        {...stillIn.form}
        save={async change => {
          // Asks first what a change of the active status is meant to do, before anything is sent.
          // Without an answer the save ends with false and the record stays untouched.
          const meant = await askActive(change, of, askEmployeeLeft)
          if (!meant) return false
          // Sends the change as completed by stillIn, together with the record it was based on and
          // the answer just given. Because it is awaited, the pick lists are not outdated if the
          // update fails.
          await Teacher.update(of._id, stillIn.answered(change), of, meant)
          outdatePickLists()
        }}
        submit="Update"
        done=" record has been updated"
        failed="Some problem with record update! "
      />
    </Card>
  )
}

/**
 * Offers the last working day, the joining of a group and deletion. Both forms share one schema
 * but show different fields of it, and each sends its entries to a call of its own.
 */
function Actions({ of }: { of: Employee }) {
  const { _id, dol } = of
  // Rebuilt only when the id or the last day changes. Other updates to the record leave the same
  // object in place, so the form is not given new starting values on their account.
  const leaving = useMemo(() => ({ _id, lastDate: dol }), [_id, dol])
  // Spread first in both buttons, so what actionOn returns and the properties written out after it
  // take precedence.
  const form = { schema: EmpActionSchema, submit: 'Add', reset: undefined }
  // Only the call for leaving passes on was, the earlier state, beside the entries. Deleting takes
  // the record away for good, which the warning spells out, while leaving keeps it with a last
  // day.
  return (
    <div class="mt-4 flex flex-wrap gap-2">
      <FormButton
        {...form}
        {...actionOn(_id, (sent: EmployeeAction, was) => call('removeEmp', sent, was))}
        label="Left School"
        icon={LogOut}
        title="Last Working Day"
        fields={['lastDate']}
        looks={lastDayLooks(of)}
        start={leaving}
      />
      <FormButton
        {...form}
        {...actionOn(_id, (sent: EmployeeAction) => call('empAddGroup', sent))}
        label="Add to a Group"
        icon={UserPlus}
        title="Adding Staff/Employee to a Group/Class"
        fields={['joinDate', 'classTeacher', 'groupsName']}
        looks={{ classTeacher: { label: 'Role in the Group/Class' }, groupsName: { choices: activeClasses() } }}
      />
      <DeleteButton
        warning={`${withId(of.teacherName, of.teacherID)}: You should use this option only when you have accidentally created a record. You can use Left School option. You will not be able to recover this!`}
        run={() => Teacher.remove(_id).then(outdatePickLists)}
        done="Deleted."
      />
    </div>
  )
}
