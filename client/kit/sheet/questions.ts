import { formatDay } from '../../../contract/days.ts'
import { type Meant, meanings } from '../../../contract/meant.ts'
import { titleOf } from '../../../contract/sheets/columns.ts'
import type { Doubts, GivenCell } from '../../../contract/sheets/load.ts'
import { type SheetName, type SheetShape, sheetLayouts, sheetOf } from '../../../contract/sheets/sheets.ts'
import { mayBeSame } from '../../../contract/sheets/whom.ts'
import { groupBy } from '../../../contract/sums.ts'
import { counted } from '../../../contract/words.ts'
import { asking } from '../../core/work/actions.ts'
import type { Place, SheetRows } from './rows.ts'

/** What is asked before rows go to the service: once, and by its number, for nobody sees it all in a long sheet. */

const firstOf = (names: readonly string[]) => names.slice(0, 5).join(', ') + (names.length > 5 ? ' …' : '')

const mayEmpty = (count: number) =>
  !count || asking.toDelete(`${counted(count, 'stored value')} will be emptied.`, 'Yes, empty them!')()

/** A list that is pasted over the people of a school may be another class that is numbered alike. */
const mayRename = (count: number) =>
  !count ||
  asking.sure(
    'They stay the same people, with their accounts, marks and fees. Somebody new needs a new row and an id of their own.',
    'Yes, correct the names!',
    `${counted(count, 'person', 'people')} will get another name`,
  )()

/** Two clerks may enter the same new child, or one list has other numbers. */
const mayRepeat = (known: readonly string[]) =>
  !known.length ||
  asking.sure(
    `${firstOf(known)}: the same name and birthday are here already. A second record has fees and marks of its own, and the two can’t be joined.`,
    'Yes, add them!',
    `${counted(known.length, 'person', 'people')} may be here already`,
  )()

/** A column of statuses easily slips by a row. */
const mayLeave = (count: number) =>
  !count ||
  asking.toDelete(
    'Only who has left the school is inactive: out of all classes and groups, and an employee’s sign-in without its roles.',
    'Yes, they have left!',
    `${counted(count, 'person', 'people')} will be inactive`,
  )()

/** Of rows that the service holds, only the sender knows whether they were never right or change now. */
interface Question {
  /** Those columns whose change raises it; otherwise each row that is marked "D". */
  columns?: readonly string[]
  /** The service says in how many rows. */
  told?: 'redated'
  /** What a cell has to say for that. */
  now?: string
  title: string
  means: Record<Meant, string>
}

const placesIn = (name: SheetName): Question => ({
  columns: sheetLayouts[name].key,
  title: 'Another child or class',
  means: {
    change: 'Changes today, or on the new day of joining. Fees and attendance until then stay.',
    slip: 'Was entered wrongly. Fees and absences of the former place go too.',
  },
})
const returns: Question = { columns: ['status'], now: 'Active', title: 'Active again', means: meanings.return }
const badges: Question = { columns: ['desc', 'image', 'points'], title: 'Another badge', means: meanings.badge }

const stops: Question = {
  columns: ['stop'],
  title: 'Another stop',
  means: {
    change: 'Gets on there from now on. Periods that are over keep what they cost.',
    slip: 'Was entered wrongly. What is over is charged anew as well.',
  },
}
const teachers: Question = {
  columns: ['teacherID'],
  title: 'Another teacher',
  means: {
    change: 'Takes over now. The former one stays on the staff of the class.',
    slip: 'Was entered wrongly. Who has no other subject there is taken off the staff.',
  },
}

/** As for one passenger on the page of the route. */
const offRoute: Question = {
  title: 'Off the route',
  means: {
    change: 'Leaves today. Fees until now stay.',
    slip: 'Was never there. Fees of this route go too.',
  },
}

const another = (title: string, columns: string[], what: string): Question => ({
  columns,
  title,
  means: {
    change: `It is one more ${what}. The former one stays.`,
    slip: `It is the same ${what}, and is corrected.`,
  },
})
const movement = another('Another day', ['date'], 'entry')

const tags: Question[] = [
  { columns: ['tagId'], title: 'The present tag is replaced', means: meanings.tag },
  { columns: ['active'], now: 'N', title: 'The tag is closed', means: meanings.tag },
]

/** The first that applies speaks for the whole batch. */
const questions: Partial<Record<SheetName, Question | Question[]>> = {
  employees: returns,
  students: returns,
  subjects: { columns: ['subject'], title: 'Another name', means: meanings.subject },
  terms: { columns: ['desc'], title: 'Another name', means: meanings.term },
  badges,
  feeDetails: badges,
  busStops: { columns: ['charge'], title: 'Another charge', means: meanings.charge },
  timetable: {
    columns: ['validFrom'],
    title: 'Another first day',
    means: {
      change: 'There are other lessons from that day on. Until then the present ones stay.',
      slip: 'Was entered wrongly. The lessons are the same, and begin on that day.',
    },
  },
  feeTemplates: { told: 'redated', title: 'Dates of another year', means: meanings.feeYear },
  fines: another('Another description or day', ['desc', 'payBy'], 'charge'),
  incoming: movement,
  outgoing: movement,
  events: another('Another first day', ['startDate'], 'event'),
  studentTags: tags,
  staffTags: tags,
  roll: placesIn('roll'),
  allRolls: placesIn('allRolls'),
  passengers: [placesIn('passengers'), stops],
  allPassengers: [offRoute, placesIn('allPassengers'), stops],
  classes: {
    columns: ['feeTemplate', 'teacherID'],
    title: 'Another fee template or class teacher',
    means: {
      change: 'Changes now. Periods that are over keep what they cost, and a former teacher stays on the staff.',
      slip: 'Was entered wrongly. What is over is charged anew, and who teaches nothing there is taken off the staff.',
    },
  },
  allTaught: teachers,
  taught: teachers,
}

/**
 * A list that was copied last week may come back with what somebody has corrected since. Answers whether to go on; the sheet
 * then says what was chosen.
 */
export async function askAboutOlder(sheet: SheetRows, older: Doubts['older'], { columns }: SheetShape) {
  const { was } = sheet
  // In a row that was brought, what nobody has touched says nothing.
  const isSaid = ({ row, column }: Place) => sheet.text(row, column) !== String(was[row]![column] ?? '')
  const undone = older.filter(isSaid)
  if (!undone.length) return true
  const titles = Object.values(columns).map(titleOf)
  const places = [...groupBy(undone, ({ column }) => titles[column])].map(
    ([title, cells]) => `${title} of ${firstOf(cells.map(({ row }) => sheet.about(row)))}`,
  )
  const since = undone.map(({ until }) => until).sort()[0]
  const choice = await asking.radio(
    `This sheet undoes ${counted(undone.length, 'change')}`,
    [
      { value: 'keep', label: 'Keep what is stored now. This sheet takes it over.' },
      { value: 'replace', label: 'Replace it by what this sheet says.' },
    ],
    {
      text: `This was changed since ${formatDay(since)}, and the sheet says again what stood there before: ${places.join('; ')}.`,
      missing: 'Please choose one of the two.',
    },
  )()
  if (choice === 'keep') sheet.writeEach(undone.map(({ now, ...place }) => ({ ...place, text: now })))
  return !!choice
}

/** Answers what the batch says of that beside its rows, or nothing where the sender has thought better of it. */
export async function askBefore(
  sheet: SheetRows,
  said: readonly (readonly GivenCell[])[],
  { columns }: SheetShape,
  dtype: string,
  doubts: Doubts,
): Promise<{ meant?: Meant } | undefined> {
  const placeOf = (name: string) => Object.keys(columns).indexOf(name)
  if (!(await mayEmpty(said.flat().filter(cell => cell === null).length))) return
  if (!(await mayRepeat(doubts.repeated))) return
  // The sheets of the people themselves. In others a name is only compared.
  if ('altId' in columns) {
    if (!(await mayRename(sheet.changedIn([placeOf('name')], (now, held) => !mayBeSame(now, held))))) return
    const status = placeOf('status')
    const leave = (row: readonly GivenCell[], at: number) =>
      row[status] === 'Inactive' && sheet.was[at]![status] !== 'Inactive'
    if (!(await mayLeave(said.filter(leave).length))) return
  }
  const countOf = ({ columns: changed, now, told }: Question) =>
    told
      ? doubts[told]
      : changed
        ? sheet.changedIn(changed.map(placeOf), cell => cell === (now ?? cell))
        : said.filter(row => row[placeOf('action')] === 'D').length
  const question = [questions[sheetOf(dtype)?.name as SheetName] ?? []].flat().find(countOf)
  if (!question) return {}
  const meant = await asking.meant(`${question.title} in ${counted(countOf(question), 'row')}`, question.means)()
  return meant && { meant }
}
