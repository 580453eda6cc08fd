/*
 * Lists the students of one class and, for those who may edit, offers ways to add or remove them.
 * ClassPage supplies the class record, and everything below works from it. Adding goes through a
 * form and removing through a button in each row; both are server calls, and neither touches the
 * list on the screen itself.
 */
import { UserPlus } from 'lucide-preact'
import { JoiningStudents } from '../../../contract/setup/classForms.ts'
import { type Classyear, hasLeft, type StObj } from '../../../contract/setup/classyear.ts'
import { unpack } from '../../../contract/setup/pickLists.ts'
import { call } from '../../core/connection.ts'
import { lday } from '../../core/helpers.ts'
import { pickList, useFreshPickLists } from '../../core/pickLists.ts'
import { _ } from '../../core/texts/index.ts'
import { Dot } from '../../kit/Dot.tsx'
import { FormButton } from '../../kit/form/FormDialog.tsx'
import { Card } from '../../kit/Page.tsx'
import { Table } from '../../kit/Table.tsx'
import { ClassPage, mayEdit, Ways } from './ClassPage.tsx'
import { RemoveMember } from './RemoveMember.tsx'

/** The students of the class. */
export default function ClassInfoMain() {
  return (
    <ClassPage title={_('classInfoMain_1', "Student's Record Update")} wide>
      {of => (
        <>
          {mayEdit() && (
            <Ways sheet={['Use Excel format to update', '/inputdatacls/23']} form="/class1">
              <AddStudents to={of} />
            </Ways>
          )}
          <Students of={of} />
        </>
      )}
    </ClassPage>
  )
}

function Students({ of }: { of: Classyear }) {
  // Draws the last cell of a row. It yields false, which shows as nothing, when the viewer may not
  // edit or the student has already left. The arguments of the call go by position, so their order
  // must stay as the server method expects.
  const remove = ({ _id = '', studentID, studentName = '', dol }: StObj) =>
    mayEdit() &&
    !hasLeft({ dol }) && (
      <RemoveMember
        name={studentName}
        warning="You are removing this Student from this class"
        run={() => call('removeStd', _id, studentID, of._id, 'remove', of.schoolID!)}
        done="Removed this student from this class."
      />
    )
  // Rows are keyed by their _id, or by their place in the list when they have none. A date of
  // leaving gets the red dot only once hasLeft holds for that student; otherwise it is shown
  // plain.
  return (
    <Card>
      <Table
        rows={of.studentList ?? []}
        keyOf={(each, place) => each._id ?? place}
        empty="There are no students in this class yet."
        columns={[
          ['Student ID', each => each.studentID],
          ['Admission No', each => each.admissionNo],
          ['Roll No', each => each.rollNo],
          ['Student Name', each => each.studentName],
          ['Date of Joining', each => lday(each.doj)],
          ['Date of Leaving', each => (hasLeft(each) ? <Dot colour="red">{lday(each.dol)}</Dot> : lday(each.dol))],
          ['Fee Id', each => each.feeId],
          ['Delete', remove],
        ]}
      />
    </Card>
  )
}

/**
 * Turns the pick list into choices whose label can be searched by more than the name. An entry
 * with value 'A12', student name 'Mia' and id 's7' reads "A12 Mia(s7)", and 's7' is what the form
 * stores.
 */
const schoolStudents = () =>
  pickList('stdlist').map(each => ({
    value: each.id!,
    label: `${each.value} ${unpack('stdlist', each).studentName}(${each.id})`,
  }))

/**
 * The school and the class are stamped on from the class record, so the student joins the class
 * this page is about. The choices are passed as a function, not as a list, so they are read when
 * the form asks for them.
 */
function AddStudents({ to }: { to: Classyear }) {
  useFreshPickLists('stdlist')
  return (
    <FormButton
      label="Add Student to group"
      icon={UserPlus}
      title="Add Student"
      wide
      schema={JoiningStudents}
      looks={{ studentID: { choices: schoolStudents } }}
      stamp={() => ({ schoolID: to.schoolID, class1: to._id })}
      stays
      save={joining => call('insertStudentToClass', joining)}
    />
  )
}
