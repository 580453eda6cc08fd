/*
 * Renders the employee part of a person's home: photo and name, links to the staff pages, then the
 * classes taught. All of it comes from one reading of ownLists(), so the photo, the name and the
 * class list belong to the same record.
 */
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
import { Tiles, tile } from '../kit/Tiles.tsx'
import { TopHeaderClass } from './TopHeaderClass.tsx'

/** An employee's own pages, and the classes that the employee teaches. */
export function TopHeaderEmp() {
  const lists = ownLists()
  // Holds both while the lists are absent and for a person whose lists carry no empId; neither the
  // tiles nor the class list is drawn then.
  if (!lists?.empId) return null
  // A missing name becomes an empty string, so the heading and Photo still get text. The picture
  // and the class list have no fallback and are passed on as undefined when they are missing.
  const { empName = '', empurl, classtlist } = lists
  return (
    <section class="grid grid-cols-1 gap-3">
      <div class="flex items-center gap-3">
        <Photo of={empurl} name={empName} />
        <h2 class="truncate font-semibold">{empName}</h2>
      </div>
      <Tiles
        of={[
          tile(IdCard, '/teacherInfoMain', [_('schlHomeTile_52', 'Staff'), _('staffHome_9', 'Info')]),
          tile(CalendarOff, '/staffLeaveRequetMain', [
            _('schlHomeTile_50', 'Apply Leave'),
            _('staffHome_8', 'Manage Leave'),
          ]),
          tile(ClipboardList, '/weeklyplannerMain', [
            _('schlHomeTile_51', 'Create Manage'),
            _('clsHomeTile_21', 'Planner'),
          ]),
          tile(FolderOpen, '/staffresMain', [_('schlHomeTile_52', 'Staff'), _('clsHomeTile_9', 'Resources')]),
          tile(ScanLine, '/staffAttend', [_('schlHomeTile_28', 'Swipe Attendance')]),
          tile(BookMarked, '/schlemponboardlist', [_('schlHomeTile_29', 'Staff'), _('schlHomeTile_291', 'Handbook')]),
          tile(UsersRound, '/onemainstafftile', ['One on One', 'Meeting']),
          tile(ListTodo, '/todolist', ['ToDo', 'Tasks']),
        ]}
      />
      <TopHeaderClass classes={classtlist} />
    </section>
  )
}
