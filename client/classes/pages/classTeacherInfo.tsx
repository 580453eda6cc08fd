/*
 * Lists the staff of a class with their roles, and lets whoever may staff that class add or remove
 * them. ClassPage hands the record to both Staff and AddEmployee. The right is asked of the class
 * at hand, by `mayStaff`, for the links, the add button and the removal alike. Adding goes through
 * `insertTeachersToClass`, removing through `removeTeacher`.
 */
import { UserPlus } from 'lucide-preact'
import type { Classyear, StaffRollLine } from '../../../contract/classes/classyear.ts'
import { JoiningEmployee } from '../../../contract/classes/forms.ts'
import { roleIn } from '../../../contract/classes/names.ts'
import { hasLeft } from '../../../contract/classes/stays.ts'
import { pickList, useFreshPickLists } from '../../core/school/pickLists.ts'
import { call } from '../../core/service/connection.ts'
import { _ } from '../../core/texts/index.ts'
import { asking } from '../../core/work/actions.ts'
import { FormButton } from '../../kit/form/FormDialog.tsx'
import { Card } from '../../kit/Page.tsx'
import { Table } from '../../kit/Table.tsx'
import { ClassPage, mayStaff, Ways } from './ClassPage.tsx'
import { RemoveMember, standing } from './Members.tsx'

/** The staff of the class, each in a role. */
export default function ClassTeacherInfo() {
  return (
    <ClassPage
      title={_('classTeacherInfo_1', "Teacher's Record Update")}
      add={to => mayStaff(to) && <AddEmployee to={to} />}
    >
      {of => (
        <>
          {mayStaff(of) && <Ways sheet={['Load in Excel format', '/inputdatacls/22']} form="/classT" />}
          <Staff of={of} />
        </>
      )}
    </ClassPage>
  )
}

function Staff({ of }: { of: Classyear }) {
  // Whoever has left keeps a row but gets no button. The question here is a plain confirmation, so
  // `run` takes no answer from it.
  const remove = (line: StaffRollLine) =>
    mayStaff(of) &&
    !hasLeft(line) && (
      <RemoveMember
        name={line.teacherName}
        ask={asking.toDelete('You are removing this Teacher from this class', 'Yes, remove!')}
        run={() => call('removeTeacher', line.teacherID, of._id, of.schoolID!, 'remove')}
        done="Removed this Teacher from this class."
      />
    )
  // Rows are keyed by `teacherID`, so an id has to stand only once in `classTeacher`.
  return (
    <Card>
      <Table
        rows={of.classTeacher ?? []}
        keyOf={each => each.teacherID}
        named={1}
        empty="Nobody works with this class yet."
        columns={[
          ['Teacher Id', each => each.teacherID],
          ['Teacher name', each => standing(each, each.teacherName)],
          ['Role', each => roleIn(of, each)],
          ['Delete', remove],
        ]}
      />
    </Card>
  )
}

function AddEmployee({ to }: { to: Classyear }) {
  useFreshPickLists('teachlist')
  const employees = () =>
    pickList('teachlist').map(({ value, label }) => {
      // The pick list's value lacks the school, so it is put in front: school "S1" and value "7"
      // give "S1-7", and the label "Ann" reads "Ann(S1-7)". The form sends that joined id.
      const id = `${to.schoolID}-${value}`
      return { value: id, label: `${label}(${id})` }
    })
  return (
    <FormButton
      label="Add Teacher to group"
      icon={UserPlus}
      title="Add Teacher"
      schema={JoiningEmployee}
      looks={{ teacherID: { choices: employees } }}
      stamp={{ schoolID: to.schoolID, class: to._id }}
      stays
      save={joining => call('insertTeachersToClass', joining)}
    />
  )
}
