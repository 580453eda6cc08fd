/*
 * Draws four cards of numbers about one school: students, teachers, classes and user ids. Each
 * card hands its lines to Counts, which sets them above a total and gives some lines a button that
 * opens the lists behind the number. Nothing is fetched here; all of it comes from the one record
 * of figures passed in.
 */
import { Info } from 'lucide-preact'
import type { ComponentChildren } from 'preact'
import type { NamedClass, NamedEmployee, NamedStudent, SchoolFigures } from '../../contract/setup/figures.ts'
import { DialogButton } from '../kit/DialogButton.tsx'
import { Card } from '../kit/Page.tsx'
import { type Column, Table } from '../kit/Table.tsx'

type Figures = { of: SchoolFigures }

/** What the service has counted of a school, with the lists behind the numbers. */
export const FigureCards = ({ of }: Figures) => (
  <>
    <p class="text-center font-semibold">
      School ID : {of.schoolID} Current Year : {of.currYear}
    </p>
    <div class="grid @5xl:grid-cols-4 @xl:grid-cols-2 grid-cols-1 gap-4">
      <StudentCard of={of} />
      <TeacherCard of={of} />
      <ClassCard of={of} />
      <Counts
        title="User Ids"
        total={of.sklUsers}
        lines={[
          ['Students', of.sklUsersS],
          ['Parents', of.sklUsersP],
          ['Employee', of.sklUsersT],
          ['Admin', of.sklUsersA],
          ['Super Approver', of.sklUsersSA],
          ['Primary Approver', of.sklUsersPA],
          ['Backup Approver', of.sklUsersBA],
        ]}
      />
    </div>
  </>
)

/**
 * The count may be text, since some lines show two numbers in one. Without the third part a line
 * has no button.
 */
type Line = [label: string, count: number | string, behind?: { title: string; lists: ComponentChildren }]

/**
 * The total is a figure of its own, not the sum of the lines, which may overlap or leave some out.
 * Labels serve as keys, so they must differ within a card.
 */
const Counts = ({ title, lines, total }: { title: string; lines: Line[]; total: number }) => (
  <Card title={title}>
    <ul class="text-sm">
      {lines.map(([label, count, behind]) => (
        <li key={label} class="flex min-h-8 items-center gap-1">
          {label}
          {behind && (
            <DialogButton bare icon={Info} class="text-primary" label={behind.title} title={behind.title} light wide>
              {() => behind.lists}
            </DialogButton>
          )}
          <b class="ml-auto">{count}</b>
        </li>
      ))}
      <li class="mt-1 flex justify-between border-base-300 border-t pt-2 font-semibold">
        Total <b>{total}</b>
      </li>
    </ul>
  </Card>
)

const none = 'There are none.'

/**
 * All but the title and the note goes on to Table unchanged.
 */
type ListProps<T> = { title: string; note?: string; rows: T[]; columns: Column<T>[] }

/**
 * The comma in <T,> keeps the type parameter from being read as a tag in a tsx file.
 */
const List = <T,>({ title, note, ...table }: ListProps<T>) => (
  <section class="mb-4">
    <h3 class="font-semibold">{title}</h3>
    {note && <p class="text-base-content/70 text-sm">{note}</p>}
    <Table {...table} empty={none} />
  </section>
)

/**
 * Shared by both lists of the student card, so a column added here appears in each.
 */
const studentColumns: Column<NamedStudent>[] = [
  ['Student Id', each => each.studentID],
  ['Name', each => each.name],
  ['Admission No', each => each.admissionNo],
]

/**
 * The second line joins two numbers: 4 students without a class and 1 inactive student still in
 * one read "4/1". Both are lengths of the lists in the dialog, so number and list can't disagree.
 */
function StudentCard({ of: { studentNos, activeStudentNos, unallocStudents, wrongallocStudents } }: Figures) {
  // The dialog shows the lists in the opposite order to the numbers: first the inactive students,
  // then the unassigned ones. Creating these elements doesn't run List or Table yet; that happens
  // when they are rendered.
  const lists = (
    <>
      <List
        title="InActive Students assigned to active class"
        note="(Note: this may not be an error)"
        rows={wrongallocStudents}
        columns={studentColumns}
      />
      <List title="Unassigned Students" rows={unallocStudents} columns={studentColumns} />
    </>
  )
  return (
    <Counts
      title="Students"
      total={studentNos}
      lines={[
        ['Active Students', activeStudentNos],
        [
          'Unallocated/In Error Students',
          `${unallocStudents.length}/${wrongallocStudents.length}`,
          { title: 'Unassigned/In Error Students', lists },
        ],
      ]}
    />
  )
}

const teacherColumns: Column<NamedEmployee>[] = [
  ['Teacher Id', each => each.teacherID],
  ['Employee Id', each => each.empID],
  ['Teacher Name', each => each.teacherName],
]

/**
 * Built like the student card: unassigned teachers before the slash, inactive ones with
 * assignments after it, and the lists in the opposite order.
 */
function TeacherCard({ of: { teacherNos, activeTeacherNos, unallocTeachers, wrongallocTeachers } }: Figures) {
  const lists = (
    <>
      <List title="Wrong Assignments(InActive Teachers)" rows={wrongallocTeachers} columns={teacherColumns} />
      <List title="Unassigned Teachers" rows={unallocTeachers} columns={teacherColumns} />
    </>
  )
  return (
    <Counts
      title="Teachers"
      total={teacherNos}
      lines={[
        ['Active Teachers', activeTeacherNos],
        [
          'Unallocated/In Error Teachers',
          `${unallocTeachers.length}/${wrongallocTeachers.length}`,
          { title: 'Unassigned/In Error Teachers', lists },
        ],
      ]}
    />
  )
}

/**
 * The columns common to both class tables; the table of correct classes adds two more.
 */
const classColumns: Column<NamedClass>[] = [
  ['Class', each => each.class1],
  ['Type', each => each.typeOfClass],
  ['Description', each => each.desc],
]

function ClassCard({ of }: Figures) {
  // Capacity and filled places are shown only here. The shared columns are spread into a new
  // array, so the other table doesn't gain them.
  const correct = (
    <Table
      rows={of.correctClass}
      empty={none}
      columns={[...classColumns, ['Capacity', each => each.capacity], ['Filled', each => each.filled]]}
    />
  )
  const amiss = <Table rows={of.errorClass} empty={none} columns={classColumns} />
  // The active classes are counted by the service, while the error classes are counted from their
  // list. The last three lines have no list behind them.
  return (
    <Counts
      title="Classes"
      total={of.NoOfClasses}
      lines={[
        ['Active Classes', of.NoOfActiveClasses, { title: 'Classes with Correct Data', lists: correct }],
        ['Error Classes', of.errorClass.length, { title: 'Classes with Data Errors', lists: amiss }],
        ['Main Classes', of.NoOfActiveMainC],
        ['Bus Routes', of.NoOfActiveBusC],
        ['Extra Curricular Classes', of.NoOfActiveOtherC],
      ]}
    />
  )
}
