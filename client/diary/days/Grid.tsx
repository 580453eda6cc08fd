/*
 * Renders one block of the class diary as a table of inputs, a row per student and a column per
 * head, and submits or removes the block as a whole. What a cell shows comes from the shared
 * GridTyping, and what is entered goes back there under the same key. A submit asks first whether
 * the typed cells may replace what is saved, then sends a full block for each listed student along
 * with the saved ones, and at last tells GridTyping what was sent.
 */
import type { RollLine } from '../../../contract/classes/classyear.ts'
import { type Day, formatDay } from '../../../contract/days.ts'
import { blocksIn } from '../../../contract/diary/entries.ts'
import { studentCalled } from '../../../contract/people/names.ts'
import { state } from '../../core/person/state.ts'
import { call } from '../../core/service/connection.ts'
import { _ } from '../../core/texts/index.ts'
import { toast } from '../../core/work/notices.ts'
import { useTask } from '../../core/work/tasks.ts'
import { DeleteButton } from '../../kit/ActionButton.tsx'
import { Button } from '../../kit/Button.tsx'
import { choiceLabel, choiceValue, type Option } from '../../kit/Choice.tsx'
import { notAllSaved } from '../../kit/form/saving.ts'
import { Card } from '../../kit/Page.tsx'
import { type Column, Table } from '../../kit/Table.tsx'
import { updateOf } from './DayParts.tsx'
import { choicesIn, diaryOf, type GridTyping, gridOf, termsOf } from './GridTyping.tsx'

interface Props {
  name: string
  typed: GridTyping
  day: Day
  students: RollLine[]
  /** The ids of those who aren't at school on this day. */
  away: Set<string>
  /** Each head with the fields under it. Where they are several, each is named. */
  columns: [head: string, ...fields: [field: string, label: string][]][]
}

/**
 * A block of the diary for the whole class. Only touched cells are held here: all others follow the saved day, so what a
 * colleague saves meanwhile shows at once and takes no typing away.
 */
export function Grid({ name, day, typed, columns, away, ...of }: Props) {
  const { method, says, schema } = termsOf(name)
  const saved = blocksIn(diaryOf(day), name)
  // The start of the cell keys of one student in this grid; the field is appended to it. The
  // closing newline matters: without it the start for student 12 would also match the cells of
  // student 123.
  const lineOf = ({ studentID = '' }: RollLine) => `${gridOf(day, name)}\n${studentID}\n`
  const typedBy = (students: RollLine[]) =>
    typed.cells.filter(cell => students.some(each => cell.startsWith(lineOf(each))))
  const isWritten = (student: RollLine) => typedBy([student]).some(typed.isUnsent)
  // Who is fetched at noon stays for as long as something unsent stands there.
  const students = of.students.filter(each => !away.has(each._id!) || isWritten(each))
  // Finds the student by the start of the cell key. That works because submit passes on only cells
  // of the listed students.
  const nameOf = (cell: string) => `${students.find(each => cell.startsWith(lineOf(each)))?.studentName}: `
  // Takes each field of the schema, touched or not: typed.shown answers for untouched cells too,
  // so the block that is sent is complete.
  const blockOf = (student: RollLine) => ({
    studentID: student.studentID,
    ...Object.fromEntries(Object.keys(schema.entries).map(field => [field, typed.shown(lineOf(student) + field)])),
  })

  const submit = useTask(
    async () => {
      // Read before the first await, so the update names the class that was open when the button
      // was pressed, even if another is opened while mayReplace waits for its answer.
      const about = updateOf(state.class, day)
      const cells = typedBy(students)
      // Leaving here means that nothing is sent and no cell is marked as sent, so the typing
      // stays.
      if (!(await typed.mayReplace(cells, nameOf))) return false
      // Typing can go on while the call runs, so the values are noted now. If a cell goes from "4"
      // to "45" meanwhile, typed.sent is still told "4".
      const sent = Object.fromEntries(cells.map(cell => [cell, typed.shown(cell)]))
      const all = <T,>(block: (student: RollLine) => T) =>
        Object.fromEntries(students.map(each => [each.studentID, block(each)]))
      // No await stands between this and `sent`, so the update and the note of what was sent hold
      // the same values.
      const update = { ...about, ...says, arec: all(blockOf) }
      // The second argument gives the saved block of each listed student, under the same ids as
      // the update. It is undefined for a student, or a whole day, with nothing saved.
      await call(method, update, { arec: all(({ studentID = '' }) => saved?.[studentID]) })
      typed.sent(sent)
      if (typedBy(students).length) toast.warning(notAllSaved)
    },
    { entry: typed.entry, done: ['', 'Updated the data'], failed: 'Error updating ' },
  )

  // Each input writes under the very key that it reads from. Two fields under one head, such as
  // Punctuality and Turnout, are therefore separate cells that differ only in the last part of the
  // key.
  const inputs = columns.map(
    ([head, ...fields]): Column<RollLine> => [
      head,
      student => (
        <div class="flex flex-wrap gap-x-2 gap-y-1">
          {fields.map(([field, label]) => (
            <div key={field} class="min-w-32 flex-1">
              {fields.length > 1 && <small class="text-base-content/70">{label}</small>}
              <Cell
                label={`${label}: ${studentCalled(student)}`}
                choices={choicesIn(name, field)}
                isScore={name === 'score'}
                value={typed.shown(lineOf(student) + field)}
                onValue={value => typed.enter(lineOf(student) + field, value)}
              />
            </div>
          ))}
        </div>
      ),
    ],
  )
  // Removing is offered only while something is saved for this grid, whatever has been typed.
  // Submitting needs at least one listed student.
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
            run={() => call('dairyRemove', state.class!, day, name)}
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
  /**
   * Undefined makes the cell a free text, unless it is a score.
   */
  choices: readonly Option[] | undefined
  isScore: boolean
  value: string
  onValue: (value: string) => void
}

/**
 * The three kinds of input share `tied`, so they report a value in the same way. The score is
 * tested first, so its choices don't matter.
 */
function Cell({ label, choices, isScore, value, onValue }: CellProps) {
  const tied = {
    'aria-label': label,
    value,
    onInput: (event: { currentTarget: { value: string } }) => onValue(event.currentTarget.value),
  }
  // At most three characters: "100" fits, "1000" can't be typed. The value stays a string.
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
