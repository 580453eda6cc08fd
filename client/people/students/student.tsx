/*
 * Lets the office pick a student, create one, edit the chosen record and act on it. ManageStudent
 * reads the choice from state.student and puts Chosen inside Master. A new record passes the
 * precheck and the question about equal names before it is sent. For a chosen one, Chosen joins
 * the edit form with Actions, whose forms share one schema and differ in the fields they show and
 * the call they make. Inserting and deleting both end by outdating the pick lists, which would
 * otherwise keep the old set of students.
 */
import { GraduationCap, LogOut, Plus, UserMinus, UserPlus } from 'lucide-preact'
import { useMemo } from 'preact/hooks'
import { namesOf } from '../../../contract/classes/years.ts'
import { formatDay } from '../../../contract/days.ts'
import { group, record } from '../../../contract/fields.ts'
import { studentCalled } from '../../../contract/people/names.ts'
import {
  NewStudent,
  objectionToStudent,
  type StudentAction,
  StudentActionSchema,
} from '../../../contract/people/office.ts'
import { ContactSchema, type Student as StudentRecord } from '../../../contract/people/student.ts'
import { plainName } from '../../../contract/sheets/whom.ts'
import { withId } from '../../../contract/words.ts'
import { state } from '../../core/person/state.ts'
import { outdatePickLists } from '../../core/school/pickLists.ts'
import { Classyear, Student } from '../../core/service/caches.ts'
import { call } from '../../core/service/connection.ts'
import { useSubscription } from '../../core/service/subscriptions.ts'
import { asking } from '../../core/work/actions.ts'
import { Scope } from '../../core/work/entry.ts'
import { DeleteButton } from '../../kit/ActionButton.tsx'
import { Badge } from '../../kit/Badge.tsx'
import { Details } from '../../kit/Details.tsx'
import { FormButton } from '../../kit/form/FormDialog.tsx'
import { Card } from '../../kit/Page.tsx'
import { Tabs } from '../../kit/Tabs.tsx'
import { askOffClass } from '../leaving.ts'
import { actionOn, activeClasses, lastDayLooks, Master } from '../Master.tsx'
import { TagDetails } from '../tags/TagDetails.tsx'
import { aboutTheFamily, pursuitsAndHome, type Sections, StudentForm } from './StudentForm.tsx'

/** Where the office makes, changes and retires the records of students. */
export default function ManageStudent() {
  useSubscription('studentshortlist')
  useSubscription('classes1')
  // Names can repeat, so each label also carries the admission number and the id. A record without
  // a name gets an empty one, which leaves the numbers to go by.
  const people = Student.find({ schoolID: state.school }).map(({ _id, admissionNo, studentName = '' }) => ({
    value: _id,
    label: `${admissionNo} ${studentCalled({ studentName })}(${_id})`,
  }))
  const student = Student.findOne(state.student)
  // The key mounts Chosen anew for each student, so that local state, such as half-filled entries,
  // doesn't pass from one student to the next.
  return (
    <Master
      title="Manage Student"
      icon={GraduationCap}
      add={<AddStudent />}
      links={[
        ['Load in Excel format', '/inputdata/1'],
        ['List All', '/repStudent'],
        ["Student's Medical Details loading", '/smedicalload'],
        ["Student's Marks loading", '/inputdatamarks'],
        ['List Student', '/exceldata/1'],
      ]}
      label="Select Student"
      people={people}
      by="student"
    >
      {student && <Chosen key={student._id} of={student} />}
    </Master>
  )
}

/**
 * The contact is a group of its own here only for the sake of the form. On saving, primary is
 * taken out again and sent as the first entry of the contact list.
 */
const Entered = record({ ...NewStudent.entries, primary: group(ContactSchema) })
/**
 * A new student starts as active, and the form asks for dol only once the status is set to false.
 */
const active = { status: true }

/** Two clerks may enter the same new child. Where a name is common, the classes tell whom it means. */
async function mayBeAnother(name: string | undefined) {
  const entered = plainName(name)
  // Both sides go through plainName, so names are compared in that reduced form and not letter by
  // letter. The search covers the cached students of the current school.
  const known = Student.find({ schoolID: state.school }).filter(each => plainName(each.studentName) === entered)
  // A child in two classes is told in three parts, the name with its id and then both classes,
  // parted by commas. Semicolons then part one child from the next.
  const told = known.map(each => [withId(each.studentName, each.studentID), ...namesOf(each.currClasses)].join(', '))
  // Without a namesake the answer is true at once and nobody is asked. Otherwise it is whatever
  // the clerk answers.
  return (
    !known.length ||
    asking.sure(
      `${told.join('; ')}: the same name is here already. A second record has fees and marks of its own, and the two can’t be joined.`,
      'Yes, it is another child',
    )()
  )
}

const AddStudent = () => (
  <FormButton
    label="Add Student"
    icon={Plus}
    title="Create Student Record"
    schema={Entered}
    fields={{
      '': ['admissionNo', 'studentID', 'studentName', 'otherID', 'gender', 'doj', 'studentMobileNo'],
      'Primary Contact Details': ['primary.name', 'primary.mobileNo'],
      Status: ['status', 'dol'],
    }}
    looks={{
      studentID: { label: 'Student ID' },
      gender: { label: 'Gender' },
      studentMobileNo: { label: 'Student mobile No(optional)' },
      status: { input: 'radio' },
      dol: { when: { status: false } },
    }}
    start={active}
    precheck={entered => objectionToStudent({ ...entered, schoolID: state.school }, who => Student.findOne(who))}
    stamp={{ schoolID: state.school }}
    save={async ({ primary, ...student }) => {
      // The question comes before the call, and declining it ends here with nothing sent. If no
      // primary contact was entered, contact is absent from what is sent. The pick lists are
      // outdated only after the insert has succeeded.
      if (!(await mayBeAnother(student.studentName))) return false
      await call('insStudent', { ...student, ...(primary && { contact: [primary] }) }).then(outdatePickLists)
    }}
    reset={undefined}
    done="Basic Student record has been inserted, select the Student to add further details"
    failed="Some problem with Student record insert! "
  />
)

/**
 * The keys are the headings of the form and the lists name its fields. The spread comes last, so a
 * heading in pursuitsAndHome that is also used above would replace the list given here.
 */
const basicDetails: Sections = {
  '': ['studentName', 'admissionNo', 'picture', 'status', 'gender', 'dob', 'doj', 'house.badgeId', 'mailID'],
  Numbers: ['otherID', 'aadharID', 'emisNo', 'casteCertificateNo'],
  Background: ['bg', 'com', 'caste', 'rel', 'nat', 'mt', 'sType', ...aboutTheFamily],
  ...pursuitsAndHome,
}

/**
 * For an inactive student the badge takes the place of the classes, even if the record still lists
 * some. The content of each tab is given as a function, so Tabs can decide when to build it.
 */
const Chosen = ({ of }: { of: StudentRecord }) => (
  <Scope of={[of._id]}>
    <Card>
      <Details
        of={[
          ['Student Internal Id', of._id],
          ['Student Id', of.studentID],
          ['Student Name', studentCalled(of)],
          ['Class/Group', of.status ? namesOf(of.currClasses).join(', ') : <Badge tone="bad">Not Active</Badge>],
          !!of.dol && ['Last day at School', formatDay(of.dol)],
        ]}
      />
      <Actions of={of} />
    </Card>
    <Tabs
      tabs={[
        [
          'Basic Details',
          () => (
            <Card>
              <StudentForm sections={basicDetails} />
            </Card>
          ),
        ],
        ['Tags', () => <TagDetails rtype="Student" rid={of._id} rname={studentCalled(of)} />],
      ]}
    />
  </Scope>
)

function Actions({ of }: { of: StudentRecord }) {
  const { _id, dol, tc, currClasses = [] } = of
  // The list for choosing may hold only a part of each record, so the chosen student is asked for
  // by id. Fields such as dol, tc and currClasses can therefore arrive after the first render.
  useSubscription('studentone', _id)
  // The start values stay the same object until the id, dol or tc changes, so a render for another
  // reason doesn't hand the form a new start. The record's dol goes in as lastDate, the name that
  // the form's field has.
  const leaving = useMemo(() => ({ _id, lastDate: dol, tc }), [_id, dol, tc])
  const own = currClasses.map(({ classId = '', cls, year, classDescription = '' }) => ({
    value: classId,
    label: `${cls}(${year}) ${classDescription}`,
  }))
  // The choices for the fee template follow the class picked in the same form: they come from that
  // class's record, and the list is empty while no class is found. Leaving also hands the former
  // state to the call, which the two group actions don't.
  return (
    <div class="mt-4 flex flex-wrap gap-2">
      <FormButton
        schema={StudentActionSchema}
        {...actionOn(_id, (sent: StudentAction, was) => call('exitStd', sent, was))}
        isShownFirst
        label="Left School"
        icon={LogOut}
        title="Last Day in School"
        fields={['lastDate', 'tc']}
        looks={lastDayLooks(of)}
        start={leaving}
        submit="Update"
        reset={undefined}
      />
      <FormButton
        schema={StudentActionSchema}
        {...actionOn(_id, (sent: StudentAction) => call('stdAddGroup', sent))}
        isShownFirst
        label="Add to a Group"
        icon={UserPlus}
        title="Adding a Student to a Group/Class"
        fields={['groupsName', 'rollNo', 'joinDate', 'feeTemplate']}
        looks={{
          groupsName: { choices: activeClasses() },
          feeTemplate: { choices: ({ groupsName }) => Classyear.findOne(String(groupsName))?.feeTemplate ?? [] },
        }}
      />
      <FormButton
        schema={StudentActionSchema}
        {...actionOn(_id, async (sent: StudentAction) => {
          // The form sends the class id as groupsName. Looking it up among the student's own
          // classes yields the label that the question shows.
          const chosen = own.find(each => each.value === sent.groupsName)
          const why = chosen && (await askOffClass(studentCalled(of), chosen.label))
          // There are three ways out. A class that isn't among the student's own is sent without a
          // question and without a reason; one that is goes out with the reason given; and if no
          // reason comes back the result is false and nothing is sent.
          return (!chosen || !!why) && call('stdRemoveGroup', sent, why)
        })}
        label="Remove from Group"
        icon={UserMinus}
        title="Remove the Student from Group/Class"
        fields={['groupsName']}
        looks={{ groupsName: { choices: own } }}
        submit="Remove"
      />
      <DeleteButton
        warning={`${withId(of.studentName, of.studentID)}: delete only a record that was created by mistake. Who leaves the school is entered under “Left School”, and keeps marks and fees. You will not be able to recover this!`}
        run={() => Student.remove(_id).then(outdatePickLists)}
        done="Deleted."
      />
    </div>
  )
}
