/*
 * Lists the students of one class, with ways to add, confirm and remove them. ClassPage hands the
 * class record to Students, which draws a row for each line of `studentList`, and to AddStudents,
 * whose form takes in newcomers. Adding and removing are offered to whoever may edit, confirming
 * to management. Adding and confirming go through the same service call, `insertStudentToClass`,
 * while removing goes through `removeStd`. The handlers don't touch the record here, so the table
 * shows what the record holds.
 */
import { UserPlus } from 'lucide-preact'
import { management } from '../../../contract/access.ts'
import type { Classyear, RollLine } from '../../../contract/classes/classyear.ts'
import { JoiningStudents } from '../../../contract/classes/forms.ts'
import { className, untilConfirmed } from '../../../contract/classes/names.ts'
import { hasLeft, presentIn } from '../../../contract/classes/stays.ts'
import { formatDay } from '../../../contract/days.ts'
import { studentCalled } from '../../../contract/people/names.ts'
import { unpack } from '../../../contract/setup/pickLists.ts'
import { allowed } from '../../core/person/session.ts'
import { pickList, useFreshPickLists } from '../../core/school/pickLists.ts'
import { call } from '../../core/service/connection.ts'
import { _ } from '../../core/texts/index.ts'
import { ActionButton } from '../../kit/ActionButton.tsx'
import { Badge } from '../../kit/Badge.tsx'
import { FormButton } from '../../kit/form/FormDialog.tsx'
import { Card } from '../../kit/Page.tsx'
import { Table } from '../../kit/Table.tsx'
import { askOffRoll } from '../../people/index.ts'
import { ClassPage, mayEdit, Ways } from './ClassPage.tsx'
import { RemoveMember, standing } from './Members.tsx'

/** The students of the class. */
export default function ClassInfoMain() {
  return (
    <ClassPage
      title={_('classInfoMain_1', "Student's Record Update")}
      add={to => mayEdit() && <AddStudents to={to} />}
      wide
    >
      {of => (
        <>
          {mayEdit() && <Ways sheet={['Use Excel format to update', '/inputdatacls/23']} form="/class1" />}
          <Students of={of} />
        </>
      )}
    </ClassPage>
  )
}

const toConfirm = 'A teacher has added students. “Confirm” opens their records to the teachers of the class.'
const whoLeftStays = 'Who has left or was removed stays listed with a Date of Leaving, for the days before it.'

const Note = ({ children }: { children: string }) => <p class="mb-3 text-base-content/70 text-sm">{children}</p>

function Students({ of }: { of: Classyear }) {
  // What the person answers to `askOffRoll` reaches `run` as `why` and travels as the last
  // argument of the call. The question takes a list of lines, hence the array around a single one.
  const remove = (line: RollLine) =>
    mayEdit() && (
      <RemoveMember
        name={studentCalled(line)}
        ask={() => askOffRoll([line], className(of))}
        run={why => call('removeStd', line._id!, line.studentID, of._id, 'remove', of.schoolID!, why)}
        done="Removed this student from this class."
      />
    )
  // The first note looks only at students who are present, so an unconfirmed line of somebody who
  // has left doesn't bring it up; its words depend on whether the reader can confirm. `named`
  // counts columns from zero: 3 is the student's name.
  return (
    <Card>
      {presentIn(of).some(each => each.enteredBy) && <Note>{allowed(management) ? toConfirm : untilConfirmed}</Note>}
      {of.studentList?.some(hasLeft) && <Note>{whoLeftStays}</Note>}
      <Table
        rows={of.studentList ?? []}
        keyOf={(each, index) => each._id ?? index}
        named={3}
        empty="There are no students in this class yet."
        columns={[
          ['Student ID', each => each.studentID],
          ['Admission No', each => each.admissionNo],
          ['Roll No', each => each.rollNo],
          ['Student Name', each => <Name of={each} within={of} />],
          ['Date of Joining', each => formatDay(each.doj)],
          ['Date of Leaving', each => standing(each, formatDay(each.dol))],
          ['Fee Id', each => each.feeId],
          ['Delete', remove],
        ]}
      />
    </Card>
  )
}

/** The office confirms a place that a teacher has made by adding the student too. */
function Name({ of, within }: { of: RollLine; within: Classyear }) {
  // Only a line that carries `enteredBy` and hasn't left waits for confirmation. Such a line gets
  // the button for management and a badge for others.
  if (!of.enteredBy || hasLeft(of)) return <>{of.studentName}</>
  return (
    <span class="flex flex-wrap items-center gap-2">
      {of.studentName}
      {allowed(management) ? (
        <ActionButton
          label="Confirm"
          look="soft"
          run={() =>
            call('insertStudentToClass', { schoolID: within.schoolID!, class1: within._id, studentID: [of._id!] })
          }
          done={`${studentCalled(of)}’s records are open to the teachers of the class now.`}
          toast
        />
      ) : (
        <Badge>Not confirmed</Badge>
      )}
    </span>
  )
}

/**
 * A value "V" with the student name "N" and the id "7" reads "V N(7)", and "7" is what gets sent.
 * It is a function, so the list is read when the choices are needed.
 */
const schoolStudents = () =>
  pickList('stdlist').map(each => ({
    value: each.id!,
    label: `${each.value} ${unpack('stdlist', each).studentName}(${each.id})`,
  }))

/**
 * The form asks for the students, and `stamp` adds the school and the class. Together they make
 * the same three keys that the Confirm button sends by hand.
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
      stamp={{ schoolID: to.schoolID, class1: to._id }}
      stays
      isShownFirst={allowed(management)}
      save={joining => call('insertStudentToClass', joining)}
    />
  )
}
