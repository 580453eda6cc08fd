import {
  BookMarked,
  CalendarOff,
  ClipboardList,
  FolderOpen,
  IdCard,
  ListTodo,
  ScanLine,
  UsersRound,
} from 'lucide-preact'
import { ownLists } from '../core/person/own.ts'
import { _ } from '../core/texts/index.ts'
import { Photo } from '../kit/Photo.tsx'
import { Tiles } from '../kit/Tiles.tsx'
import { TopHeaderClass } from './TopHeaderClass.tsx'

/** An employee's own pages, and the classes that the employee teaches. */
export function TopHeaderEmp() {
  const lists = ownLists()
  if (!lists?.empId) return null
  const { empName = '', empurl, classtlist } = lists
  return (
    <section class="grid grid-cols-1 gap-3">
      <div class="flex items-center gap-3">
        <Photo of={empurl} name={empName} />
        <h2 class="truncate font-semibold">{empName}</h2>
      </div>
      <Tiles
        of={[
          { icon: IdCard, lines: [_('schlHomeTile_52', 'Staff'), _('staffHome_9', 'Info')], href: '/teacherInfoMain' },
          {
            icon: CalendarOff,
            lines: [_('schlHomeTile_50', 'Apply Leave'), _('staffHome_8', 'Manage Leave')],
            href: '/staffLeaveRequetMain',
          },
          {
            icon: ClipboardList,
            lines: [_('schlHomeTile_51', 'Create Manage'), _('clsHomeTile_21', 'Planner')],
            href: '/weeklyplannerMain',
          },
          {
            icon: FolderOpen,
            lines: [_('schlHomeTile_52', 'Staff'), _('clsHomeTile_9', 'Resources')],
            href: '/staffresMain',
          },
          { icon: ScanLine, lines: [_('schlHomeTile_28', 'Swipe Attendance')], href: '/staffAttend' },
          {
            icon: BookMarked,
            lines: [_('schlHomeTile_29', 'Staff'), _('schlHomeTile_291', 'Handbook')],
            href: '/schlemponboardlist',
          },
          { icon: UsersRound, lines: ['One on One', 'Meeting'], href: '/onemainstafftile' },
          { icon: ListTodo, lines: ['ToDo', 'Tasks'], href: '/todolist' },
        ]}
      />
      <TopHeaderClass classes={classtlist} />
    </section>
  )
}
