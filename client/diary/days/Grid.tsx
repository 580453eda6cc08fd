import type { StObj } from '../../../contract/classes/classyear.ts'
import { type Day, formatDay } from '../../../contract/days.ts'
import type { Blocks, GridUpdate } from '../../../contract/diary/entries.ts'
import { lookOf, type Schema } from '../../../contract/fields.ts'
import { studentCalled } from '../../../contract/people/names.ts'
import { state } from '../../core/person/state.ts'
import { call } from '../../core/service/connection.ts'
import { _ } from '../../core/texts/index.ts'
import { toast } from '../../core/work/notices.ts'
import { useTask } from '../../core/work/tasks.ts'
import { useTyped } from '../../core/work/typed.ts'
import { DeleteButton } from '../../kit/ActionButton.tsx'
import { Button } from '../../kit/Button.tsx'
import { choiceLabel, choiceValue, type Option } from '../../kit/Choice.tsx'
import { notAllSaved } from '../../kit/form/saving.ts'
import { Card } from '../../kit/Page.tsx'
import { type Column, Table } from '../../kit/Table.tsx'
import { updateOf } from './DayParts.tsx'

const methods = {
  dairyTeacher: 'dairyUpdateTeacher',
  dairyScore: 'dairyUpdateScore',
  dairySubject: 'dairyUpdateSubject',
} as const

/** What the server keeps them under. A subject's grid bears its name. */
const blockNames = { dairyTeacher: 'teacher', dairyScore: 'score', dairySubject: '' } as const

interface Props<S extends Schema> extends Pick<GridUpdate, 'subject'> {
  dtype: keyof typeof methods
  day: Day
  students: StObj[]
  /** The ids of those who aren't at school on this day. */
  away: Set<string>
  saved: Blocks | undefined
  schema: S
  /** Each head with the fields under it. Where they are several, each is named. */
  columns: [head: string, ...fields: [name: keyof S['entries'] & string, label: string][]][]
}

/**
 * A block of the diary for the whole class. Only touched cells are held here: all others follow the saved day, so what a
 * colleague saves meanwhile shows at once and takes no typing away.
 */
export function Grid<S extends Schema>({ dtype, subject, day, saved, schema, columns, away, ...of }: Props<S>) {
  const choicesOf = (field: string) => lookOf(schema.entries[field]!).choices as readonly Option[] | undefined
  const typed = useTyped(['diary', state.class, day, dtype, subject], cell => {
    const [studentID = '', field = ''] = cell.split('\n')
    return saved?.[studentID]?.[field] ?? choiceValue(choicesOf(field)?.[0] ?? '')
  })
  const isWritten = ({ studentID = '' }: StObj) =>
    typed.cells.some(cell => cell.startsWith(`${studentID}\n`) && typed.isUnsent(cell))
  // Who is fetched at noon stays for as long as something unsent stands there.
  const students = of.students.filter(each => !away.has(each._id!) || isWritten(each))
  const cellOf = (studentID: string, field: string) => `${studentID}\n${field}`
  const shown = (studentID: string, field: string) => typed.shown(cellOf(studentID, field))
  const nameOf = (cell: string) =>
    `${students.find(({ studentID = '' }) => cell.startsWith(`${studentID}\n`))?.studentName}: `
  const blockOf = (studentID: string) => ({
    studentID,
    ...Object.fromEntries(Object.keys(schema.entries).map(field => [field, shown(studentID, field)])),
  })

  const submit = useTask(
    async () => {
      const about = updateOf(state.class, day)
      if (!(await typed.mayReplace(typed.cells, nameOf))) return false
      const cells = typed.cells.filter(cell => students.some(each => cell.startsWith(`${each.studentID}\n`)))
      const sent = Object.fromEntries(cells.map(cell => [cell, typed.shown(cell)]))
      const all = <T,>(block: (studentID: string) => T) =>
        Object.fromEntries(students.map(({ studentID = '' }) => [studentID, block(studentID)]))
      const update = { ...about, dtype, subject, arec: all(blockOf) }
      await call(methods[dtype], update, { arec: all(studentID => saved?.[studentID]) })
      typed.sent(sent)
      if (typed.cells.length) toast.warning(notAllSaved)
    },
    { entry: typed.entry, done: ['', 'Updated the data'], failed: 'Error updating ' },
  )

  const inputs = columns.map(
    ([head, ...fields]): Column<StObj> => [
      head,
      ({ studentID = '', studentName }) => (
        <div class="flex flex-wrap gap-x-2 gap-y-1">
          {fields.map(([field, label]) => (
            <div key={field} class="min-w-32 flex-1">
              {fields.length > 1 && <small class="text-base-content/70">{label}</small>}
              <Cell
                label={`${label}: ${studentCalled({ studentName })}`}
                choices={choicesOf(field)}
                isScore={dtype === 'dairyScore'}
                value={shown(studentID, field)}
                onValue={value => typed.enter(cellOf(studentID, field), value)}
              />
            </div>
          ))}
        </div>
      ),
    ],
  )
  return (
    <>
      <Card>
        <Table
          rows={students}
          keyOf={student => student.studentID!}
          cards={columns.length > 1}
          empty="No student is present on this day."
          columns={[
            [
              _('clsDiary_16', 'Id-Name'),
              each => `${each.studentID}-${studentCalled(each)}${away.has(each._id!) ? ' (absent)' : ''}`,
            ],
            ...inputs,
          ]}
        />
      </Card>
      <footer class="sticky bottom-0 z-10 flex justify-end gap-2 bg-base-200 py-2">
        {saved && (
          <DeleteButton
            label="Remove Entries"
            warning={`What stands in this grid for ${formatDay(day)} goes from the diaries of all students of the class.`}
            run={() => call('dairyRemove', state.class!, day, subject ?? blockNames[dtype])}
            done="The entries have been removed."
          />
        )}
        <Button busy={submit.busy} disabled={!students.length} onClick={submit}>
          {_('clsDiary_24', 'Submit')}
        </Button>
      </footer>
    </>
  )
}

interface CellProps {
  label: string
  choices: readonly Option[] | undefined
  isScore: boolean
  value: string
  onValue: (value: string) => void
}

function Cell({ label, choices, isScore, value, onValue }: CellProps) {
  const tied = {
    'aria-label': label,
    value,
    onInput: (event: { currentTarget: { value: string } }) => onValue(event.currentTarget.value),
  }
  if (isScore) return <input {...tied} class="input w-20" maxLength={3} />
  if (!choices) return <textarea {...tied} class="textarea field-sizing-content min-h-10 w-full" rows={3} />
  return (
    <select {...tied} class="select w-full">
      {choices.map(choice => (
        <option key={choiceValue(choice)} value={choiceValue(choice)}>
          {choiceLabel(choice)}
        </option>
      ))}
    </select>
  )
}
