import { type Day, formatDay } from '../../../contract/days.ts'
import { blocksIn, ScoreBlock, SubjectBlock, TeacherBlock } from '../../../contract/diary/entries.ts'
import { type Field, lookOf } from '../../../contract/fields.ts'
import { state } from '../../core/person/state.ts'
import { ClassOther } from '../../core/service/caches.ts'
import { _ } from '../../core/texts/index.ts'
import { useTyped } from '../../core/work/typed.ts'
import { choiceValue, type Option } from '../../kit/Choice.tsx'

/** A grid of a class's diary: of a day, and what the service keeps under "teacher", "score" or the name of a subject. */
export const gridOf = (day: Day, name: string) => `${day}\n${name}\n`

export const diaryOf = (day: Day | undefined) => ClassOther.findOne({ type: 'diary', classId: state.class, sdate: day })

export const choicesOf = (field: Field | undefined) => field && (lookOf(field).choices as readonly Option[] | undefined)

const fieldsOf = (name: string): Record<string, Field> =>
  ({ teacher: TeacherBlock, score: ScoreBlock })[name]?.entries ?? SubjectBlock.entries

/** What was typed into the grids, also of other days, and not submitted yet. */
export function useGridTyping() {
  return useTyped(['diary', state.class], cell => {
    const [day, name = '', studentID = '', field = ''] = cell.split('\n')
    const saved = blocksIn(diaryOf(day as Day), name)?.[studentID]?.[field]
    return saved ?? choiceValue(choicesOf(fieldsOf(name)[field])?.[0] ?? '')
  })
}
export type GridTyping = ReturnType<typeof useGridTyping>

/** Whoever goes on to another grid, or to the next day, may think that these are submitted. */
export function Unsubmitted({ of, but }: { of: GridTyping; but: string | undefined }) {
  const grids = new Set(of.cells.filter(of.isUnsent).map(cell => cell.split('\n', 2).join('\n')))
  const called: Record<string, string> = { teacher: _('clsDiary_5', 'Teacher'), score: _('clsDiary_6', 'GK Score') }
  const left = [...grids].filter(grid => `${grid}\n` !== but)
  if (!left.length) return null
  const names = left.map(grid => {
    const [day = '', name = ''] = grid.split('\n')
    return `${called[name] ?? name} (${formatDay(day as Day)})`
  })
  return (
    <p class="alert alert-warning alert-soft" role="status">
      Not submitted yet: {names.join(', ')}
    </p>
  )
}
