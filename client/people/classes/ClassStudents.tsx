/*
 * Shows the students on the roll of the class in context, as far as the viewer may see them. The
 * roll decides who appears and under what name, while the student records add the photo and the
 * personal lines. `shownOf` settles what is displayed and `openingOf` what a press leads to, both
 * judged by the same `viewer`. Staff can also open a table of special needs.
 */
import { HeartHandshake } from 'lucide-preact'
import type { Classyear as ClassRecord, RollLine } from '../../../contract/classes/classyear.ts'
import { untilConfirmed } from '../../../contract/classes/names.ts'
import { hasLeft } from '../../../contract/classes/stays.ts'
import { fromWhen } from '../../../contract/classes/years.ts'
import { linkTo } from '../../core/navigation/addresses.ts'
import { go } from '../../core/navigation/router.ts'
import { slidePanel } from '../../core/navigation/slidePanel.ts'
import { acting, isStaff } from '../../core/person/acting.ts'
import { ownLists } from '../../core/person/own.ts'
import { allowed, school } from '../../core/person/session.ts'
import { state } from '../../core/person/state.ts'
import { useAnswer } from '../../core/service/answers.ts'
import { Classyear, Student } from '../../core/service/caches.ts'
import { useSubscription } from '../../core/service/subscriptions.ts'
import { _ } from '../../core/texts/index.ts'
import { toast } from '../../core/work/notices.ts'
import { Button } from '../../kit/Button.tsx'
import { DialogButton } from '../../kit/DialogButton.tsx'
import { Arrived, Missing } from '../../kit/states.tsx'
import { Table } from '../../kit/Table.tsx'
import { asCards, CardsSwitch, People, PersonCard, PersonTile, SuperStars, studentAsPerson } from '../PersonCard.tsx'
import { needsIn, needsTold } from '../withheld.ts'
import { openingOf, shownOf, type Viewer } from './opening.ts'

/**
 * Called anew on rendering and on each press, so a change of role counts at once. Without own
 * lists, `employee` is undefined and `students` empty.
 */
function viewer(): Viewer {
  const { empIdf, stdlistKey = [] } = ownLists() ?? {}
  return { isAdmin: allowed(['admin']), role: acting.value, employee: empIdf, students: stdlistKey }
}

/**
 * Roll lines carry the bare student id, the records one with the school in front: "12" in the
 * school "ab" becomes "ab-12".
 */
const idOf = ({ studentID }: RollLine) => `${state.school}-${studentID}`

/** The students of the class in context. */
export function ClassStudents() {
  // Only this subscription decides what `Missing` tells, because the members come from the class
  // record. Student records may arrive later and fill in the cards.
  const asked = useSubscription('classesone', state.class)
  useSubscription('studentsbasic', state.class)
  const stars = useAnswer('stdBadge', state.school, state.class, null).value
  const aClass = Classyear.findOne(state.class)
  const members = aClass?.studentList?.filter(member => shownOf(idOf(member), viewer(), school()) !== 'nothing') ?? []
  // Also reached when the class has students but the viewer may see none of them.
  if (!aClass || !members.length) return <Missing of={asked} />
  return (
    <>
      <div class="flex flex-wrap gap-2">
        <CardsSwitch />
        {isStaff() && <SpecialNeeds of={members.filter(member => !hasLeft(member))} />}
      </div>
      <SuperStars of={stars?.map(each => [each.studentId, each.noOfPoints, each.studentName])} names="Names" />
      <People>
        {members.map((member, line) => (
          <Classmate key={line} member={member} within={aClass} />
        ))}
      </People>
    </>
  )
}

function Classmate({ member, within }: { member: RollLine; within: ClassRecord }) {
  const id = idOf(member)
  const student = Student.findOne(id)
  // The later entries win over the spread ones. The name comes from the roll, so it stands even
  // before the student record is there, and "no photo" overwrites the photo with undefined. `gone`
  // and `from` exclude each other: whoever has left shows "Left" and no starting date.
  const person = {
    ...studentAsPerson({ ...student, studentName: member.studentName }),
    ...(shownOf(id, viewer(), school()) === 'no photo' && { photo: undefined }),
    gone: hasLeft(member) && 'Left',
    from: !hasLeft(member) && fromWhen(member.doj),
  }
  // Whether a student may be opened is asked at the press, apart from being listed: someone
  // visible can still be refused or unconfirmed, which ends in a notice. Any answer not named here
  // opens the side panel.
  const open = () => {
    const opening = openingOf(id, viewer(), school(), within)
    if (opening === 'refused') return void toast.error('You are not allowed to see this student details', 'Error!')
    if (opening === 'unconfirmed') return void toast.info(untilConfirmed)
    if (opening === 'home') return go(linkTo('/stdHome/:id', id, { as: isStaff() ? 'staff' : undefined }))
    slidePanel.showPanel('schlStudentInfo', { student: id })
  }
  if (!asCards.value) return <PersonTile of={person} onOpen={open} />
  return (
    <PersonCard
      of={person}
      lines={[
        isStaff() && [_('clsStudentlist_2', 'Student ID'), member.studentID],
        isStaff() && [_('clsStudentlist_3', 'Admission No'), member.admissionNo],
        isStaff() && [_('clsStudentlist_4', 'Roll No'), member.rollNo],
        [_('clsStudentlist_5', 'About'), student?.aboutYou],
        [_('clsStudentlist_6', 'Hobbies & Interest'), student?.yourInterests],
      ]}
      actions={
        <Button look="ghost" onClick={open}>
          Goto
        </Button>
      }
    />
  )
}

/**
 * The content is given as a function, so building `Needs` is left to `DialogButton`, and its
 * subscription starts only once it is rendered.
 */
function SpecialNeeds({ of }: { of: RollLine[] }) {
  const title = _('stdInfo_58', 'Special Needs')
  return (
    <DialogButton look="soft" icon={HeartHandshake} label={title} title={title} light wide>
      {() => <Needs of={of} title={title} />}
    </DialogButton>
  )
}

function Needs({ of, title }: { of: RollLine[]; title: string }) {
  const asked = useSubscription('studentsbasic', state.class)
  const rows = of.map(member => ({ member, student: Student.findOne(idOf(member)) }))
  // Only a plain `false` takes a student off the table. Where `needsIn` gives no answer the row
  // stays, so that an unknown isn't passed over as having no needs.
  return (
    <Arrived of={asked}>
      <Table
        rows={rows.filter(({ student }) => needsIn(student)?.any !== false)}
        named={2}
        empty="No student of this class has special needs noted."
        columns={[
          ['S.No', (_each, line) => line + 1],
          ['Student ID', ({ member }) => member.studentID],
          ['Student Name', ({ member }) => member.studentName],
          [title, ({ student }) => needsTold(student)],
        ]}
      />
    </Arrived>
  )
}
