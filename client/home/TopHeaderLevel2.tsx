/*
 * Shows the students that studentsOf() draws from the person's own lists, each in a pane with
 * photo, page links and classes. A single student's pane stands alone; several get one tab each.
 * The pane passes the student's id on to its links and to the note about a missing class, so both
 * concern that student and not whoever was opened last.
 */
import { BookOpen, CalendarCheck, ChartLine, Ellipsis, Info } from 'lucide-preact'
import { formatDay } from '../../contract/days.ts'
import { linkTo } from '../core/navigation/addresses.ts'
import { acting } from '../core/person/acting.ts'
import { ownLists } from '../core/person/own.ts'
import { Student as Students } from '../core/service/caches.ts'
import { useSubscription } from '../core/service/subscriptions.ts'
import { _ } from '../core/texts/index.ts'
import { Photo } from '../kit/Photo.tsx'
import { Tabs } from '../kit/Tabs.tsx'
import { Tiles, tile } from '../kit/Tiles.tsx'
import { lastChild, studentsOf } from './people.ts'
import { TopHeaderClass } from './TopHeaderClass.tsx'

/**
 * Taken from what studentsOf() returns, so it follows that function by itself. The cache of the
 * same name is imported as Students to keep the two apart.
 */
type Student = ReturnType<typeof studentsOf>[number]

/** The students whom a person stands for, one at a time: the student's pages and classes. */
export function TopHeaderLevel2() {
  const students = studentsOf(ownLists())
  // An empty list leaves first undefined and ends the component. With two students, others holds
  // one entry and the tabs appear, yet they are built from students, so the first one has a tab
  // too. If lastChild matches nobody, Tabs gets undefined as its first tab.
  const [first, ...others] = students
  if (!first) return null
  return (
    <section class="grid gap-3">
      {others.length ? (
        <Tabs
          // Whoever comes home from a child's pages is still with that child.
          first={students.find(student => student.id === lastChild.value)?.studentName}
          tabs={students.map(student => [
            student.studentName,
            () => <StudentPane key={student.id} student={student} />,
          ])}
        />
      ) : (
        <StudentPane student={first} />
      )}
      {acting.value === 'Parent' && (
        <a class="link justify-self-start text-sm" href="/askAccess">
          Is a child missing here?
        </a>
      )}
    </section>
  )
}

/**
 * In the tabs it is keyed by the student's id, so another student gets a fresh pane instead of the
 * state of the one before.
 */
function StudentPane({ student }: { student: Student }) {
  return (
    <>
      <div class="flex items-center gap-3">
        <Photo of={student.picture} name={student.studentName} />
        <h2 class="truncate font-semibold">{student.studentName}</h2>
      </div>
      {!student.classes.length && <WithoutClass id={student.id} />}
      <TopHeaderStudent student={student} />
      <TopHeaderClass classes={student.classes} />
    </>
  )
}

/** Says why there is no class to open. */
function WithoutClass({ id }: { id: string }) {
  // This component is mounted only for a student with an empty class list, so the record is not
  // subscribed to here for the others.
  useSubscription('studentone', id)
  const student = Students.findOne(id)
  // Says nothing until the record is in the cache, nor if the record does name current classes
  // although the pane's list was empty. After that a truthy status means that the student is still
  // at the school; otherwise the leaving day is read from dol.
  if (!student || student.currClasses?.length) return null
  return (
    <p class="text-base-content/70 text-sm">
      {student.status ? 'Is in no class at present.' : `Left the school on ${formatDay(student.dol)}.`}
    </p>
  )
}

function TopHeaderStudent({ student: { id, classes } }: { student: Student }) {
  // The student's own class decides what it shows, whichever class was opened last.
  const own = classes.find(each => each.type === 'Main')?.id
  // Without a class of type 'Main' the id is undefined, and the hook is called all the same: hooks
  // must run in the same order on each render, so the condition sits in the argument.
  useSubscription('classesone', own)
  return (
    <Tiles
      of={[
        tile(Info, linkTo('/stdInfoMain', { student: id }), [_('stdHome_16', 'Student Info')]),
        tile(CalendarCheck, linkTo('/stdAttendenceMain', { student: id }), [
          _('stdHome_29', 'Attendance'),
          _('stdHome_30', 'Apply Leave'),
        ]),
        tile(ChartLine, linkTo('/stdResultsMain', { student: id }), [
          _('stdHome_27', 'Results'),
          _('stdHome_28', 'Scores'),
        ]),
        tile(BookOpen, linkTo('/stdDiaryMain', { student: id }), [
          _('stdHome_31', 'Student'),
          _('stdHome_35', 'Diary'),
        ]),
        tile(Ellipsis, linkTo('/stdHome/:id', id), [_('schlHomeTile_47', 'More'), _('schlHomeTile_34', 'options')]),
      ]}
    />
  )
}
