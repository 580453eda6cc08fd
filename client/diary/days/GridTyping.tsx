/*
 * Settles how the cells of the class diary's grids are named, looked up and kept until they are
 * submitted. A cell key joins day, grid, student and field with newlines, and useGridTyping takes
 * it apart again to find the saved or the starting value. termsOf ties a grid's name to its
 * service method and schema, and Unsubmitted names the grids that still hold unsent cells.
 */
import { type Day, formatDay } from '../../../contract/days.ts'
import { blocksIn, ScoreBlock, SubjectBlock, TeacherBlock } from '../../../contract/diary/entries.ts'
import { lookOf, type Schema } from '../../../contract/fields.ts'
import { state } from '../../core/person/state.ts'
import { ClassOther } from '../../core/service/caches.ts'
import { _ } from '../../core/texts/index.ts'
import { useTyped } from '../../core/work/typed.ts'
import { choiceValue, type Option } from '../../kit/Choice.tsx'

/**
 * These are looked up through a Map, not as properties: a subject called "constructor" would
 * otherwise find an inherited property instead of the terms for subjects.
 */
const grids = {
  teacher: { method: 'dairyUpdateTeacher', says: { dtype: 'dairyTeacher' }, schema: TeacherBlock },
  score: { method: 'dairyUpdateScore', says: { dtype: 'dairyScore' }, schema: ScoreBlock },
} as const

/** Of a grid that the service keeps under "teacher", "score" or the name of a subject. */
export const termsOf = (name: string) =>
  new Map(Object.entries(grids)).get(name) ??
  ({ method: 'dairyUpdateSubject', says: { dtype: 'dairySubject', subject: name }, schema: SubjectBlock } as const)

/**
 * The first two of the four parts of a cell key. Unsubmitted cuts cell keys down to this same form
 * to compare them, so both must change together.
 */
export const gridOf = (day: Day, name: string) => `${day}\n${name}`

export const diaryOf = (day: Day | undefined) => ClassOther.findOne({ type: 'diary', classId: state.class, sdate: day })

export function choicesIn(grid: string, field: string) {
  const { entries }: Schema = termsOf(grid).schema
  return entries[field] && (lookOf(entries[field]).choices as readonly Option[] | undefined)
}

/** What was typed into the grids, also of other days, and not submitted yet. */
export function useGridTyping(begin: () => void) {
  // A saved empty string counts as saved; only null or undefined falls back to the first choice,
  // or to an empty text where the field has no choices.
  const typed = useTyped(['diary', state.class], cell => {
    const [day, name = '', studentID = '', field = ''] = cell.split('\n')
    const saved = blocksIn(diaryOf(day as Day), name)?.[studentID]?.[field]
    return saved ?? choiceValue(choicesIn(name, field)?.[0] ?? '')
  })
  // Taken out before Object.assign puts the new `enter` on the same object. Calling typed.enter in
  // there instead would call itself without end.
  const { enter } = typed
  return Object.assign(typed, {
    enter(cell: string, value: string) {
      begin()
      enter(cell, value)
    },
  })
}
export type GridTyping = ReturnType<typeof useGridTyping>

/** Whoever goes on to another grid, or to the next day, may think that these are submitted. */
export function Unsubmitted({ of, but }: { of: GridTyping; but: string }) {
  // Three unsent cells of one grid are cut down to the same day and name, so the set holds that
  // grid once.
  const left = new Set(of.cells.filter(of.isUnsent).map(cell => cell.split('\n', 2).join('\n')))
  // The grid on the screen needs no notice.
  left.delete(but)
  if (!left.size) return null
  const called = new Map([
    ['teacher', _('clsDiary_5', 'Teacher')],
    ['score', _('clsDiary_6', 'GK Score')],
  ])
  const names = [...left].map(grid => {
    const [day, name = ''] = grid.split('\n')
    return `${called.get(name) ?? name} (${formatDay(day as Day)})`
  })
  return (
    <p class="alert alert-warning alert-soft" role="status">
      Not submitted yet: {names.join(', ')}
    </p>
  )
}
