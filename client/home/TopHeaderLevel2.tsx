import { BookOpen, CalendarCheck, ChartLine, Ellipsis, Info } from 'lucide-preact'
import { formatDay } from '../../contract/days.ts'
import { linkTo } from '../core/navigation/addresses.ts'
import { type Acting, aboutStudent, actingFor } from '../core/person/context.ts'
import { ownLists } from '../core/person/own.ts'
import { usrRole } from '../core/person/session.ts'
import { setState, state } from '../core/person/state.ts'
import { shows } from '../core/school/features.ts'
import { Student as Students } from '../core/service/caches.ts'
import { useSubscription } from '../core/service/subscriptions.ts'
import { _ } from '../core/texts/index.ts'
import { Photo } from '../kit/Photo.tsx'
import { Tabs } from '../kit/Tabs.tsx'
import { Tiles } from '../kit/Tiles.tsx'
import { studentsOf } from './people.ts'
import { TopHeaderClass } from './TopHeaderClass.tsx'

type Student = ReturnType<typeof studentsOf>[number]

/** The students whom a person stands for, one at a time: the student's pages and classes. */
export function TopHeaderLevel2() {
  const acting = actingFor(usrRole.value)
  const students = studentsOf(ownLists())
  const [first, ...others] = students
  if (!first) return null
  return (
    <section class="grid gap-3">
      {others.length ? (
        <Tabs
          // Whoever comes home from a child's pages is still with that child.
          first={students.find(student => student.id === state.student)?.studentName}
          tabs={students.map(student => [
            student.studentName,
            () => <StudentPane key={student.id} student={student} acting={acting} />,
          ])}
        />
      ) : (
        <StudentPane student={first} acting={acting} />
      )}
    </section>
  )
}

function StudentPane({ student, acting }: { student: Student; acting: Acting }) {
  return (
    <>
      <div class="flex items-center gap-3">
        <Photo of={student.picture} name={student.studentName} />
        <h2 class="truncate font-semibold">{student.studentName}</h2>
      </div>
      {!student.classes.length && <WithoutClass id={student.id} />}
      <TopHeaderStudent student={student} acting={acting} />
      <TopHeaderClass classes={student.classes} acting={acting} />
    </>
  )
}

/** Says why there is no class to open. */
function WithoutClass({ id }: { id: string }) {
  useSubscription('studentone', id)
  const student = Students.findOne(id)
  if (!student || student.currClasses?.length) return null
  return (
    <p class="text-base-content/70 text-sm">
      {student.status ? 'Is in no class at present.' : `Left the school on ${formatDay(student.dol)}.`}
    </p>
  )
}

function TopHeaderStudent({ student: { id, classes }, acting }: { student: Student; acting: Acting }) {
  // The student's own class decides what it shows, whichever class was opened last.
  const own = classes.find(each => each.type === 'Main')?.id
  useSubscription('classesone', own)
  const onPress = () => setState(aboutStudent(id, acting))
  return (
    <Tiles
      of={[
        { icon: Info, lines: [_('stdHome_16', 'Student Info')], href: '/stdInfoMain', onPress },
        {
          icon: CalendarCheck,
          lines: [_('stdHome_29', 'Attendance'), _('stdHome_30', 'Apply Leave')],
          href: '/stdAttendenceMain',
          onPress,
          when: shows('attendance', id),
        },
        {
          icon: ChartLine,
          lines: [_('stdHome_27', 'Results'), _('stdHome_28', 'Scores')],
          href: '/stdResultsMain',
          onPress,
          when: shows('results', id),
        },
        {
          icon: BookOpen,
          lines: [_('stdHome_31', 'Student'), _('stdHome_35', 'Diary')],
          href: '/stdDiaryMain',
          onPress,
          when: shows('studentDiary', id),
        },
        {
          icon: Ellipsis,
          lines: [_('schlHomeTile_47', 'More'), _('schlHomeTile_34', 'options')],
          href: linkTo('/stdHome/:id', id),
          onPress,
        },
      ]}
    />
  )
}
