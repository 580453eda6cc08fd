import type { Who } from '../../contract/access.ts'
import type { Change } from '../../contract/change.ts'
import type { Doc } from '../../contract/collections.ts'
import { type CalendarDate, dayOf } from '../../contract/days.ts'
import { isSameId } from '../../contract/ids.ts'
import type { Kind } from '../../contract/kind.ts'
import type { Meant } from '../../contract/meant.ts'
import { Employees, Students } from '../../contract/people/kinds.ts'
import type { Cell } from '../../contract/sheets/load.ts'
import type { Given } from '../../contract/sheets/reading.ts'
import type { SheetName, sheetLayouts } from '../../contract/sheets/sheets.ts'
import { droppedZeros, shareWord } from '../../contract/sheets/whom.ts'
import type { Rolls } from '../classes/members/rolls.ts'
import type { Records } from '../core/records/records.ts'
import { type Context, wrong } from '../core/rights/access.ts'
import { insert, update } from '../core/rights/writes.ts'

/** What it takes to answer a kind of sheet. A file of any feature exports `sheets`; `masterSheets.ts` is the model. */
export type Sheets = { [K in SheetName]?: Sheet<Row<K>> }

type Layout<K extends SheetName> = (typeof sheetLayouts)[K]
type Columns<K extends SheetName> = Layout<K>['columns']
type CellOf<Column> = Column extends readonly [string, readonly (infer Choice extends string)[]] ? Choice : string

/**
 * What a row says, by the names of its columns: texts as records take them, `null` where a cell was emptied, and nothing
 * where it says nothing. What the sheet needs is there.
 */
export type Cells<K extends SheetName> = {
  -readonly [Name in Exclude<keyof Columns<K>, 'action' | Needed<K>>]?: CellOf<Columns<K>[Name]> | null | undefined
} & { -readonly [Name in Needed<K> & keyof Columns<K>]: CellOf<Columns<K>[Name]> }
type Needed<K extends SheetName> = Layout<K>['needs'][number]

/** With what is to be done. */
export type Row<K extends SheetName> = Cells<K> & ActionIn<Columns<K>>
type ActionIn<C> = C extends { action: infer Column } ? { action?: CellOf<Column> | null | undefined } : unknown

/** A row on its way back to the sheet. Its action stays empty. */
export type Held<R> = { [Name in keyof R]?: string | number | boolean | CalendarDate | null | undefined }

/** What all rows of a sheet share. */
export interface Batch<R = unknown> {
  /** For changes of classes, which are written once after the last row. They aren't undone: make them last in a row. */
  rolls: Rolls
  /** For the sheets of one class. */
  classId: string
  /** All that were sent, also those that say nothing new. */
  rows: readonly R[]
  /** All that its sender says in the row, also what is so already: it tells whom and what the row means. */
  said: Partial<R>
  /** The row as the school has it now, where its sender has seen it. */
  was?: R | undefined
  /**
   * Whether something was never so or changes now, where the past depends on it: hand it on with that change. The sender is asked
   * in these words, once for all rows; without any, on account of other rows only. What differs from row to row is no question for
   * a list: it does the literal thing and notes where the other one is done.
   */
  meant(words?: Record<Meant, string>): Meant
  /** Tells the sender what goes on beside the rows, once for all whom it is about. */
  note(text: string, whom?: string[]): void
}

export interface Sheet<R = Given> {
  /** Administrators, unless it says otherwise. */
  who?: Who
  /** For the sheet of one class or route: answers it, or refuses the asker. */
  classOf?(context: Context, classId: string | undefined): Doc
  /** What a row is about, where its cells can say that in several ways. Nobody is asked who lacks what the sheet needs. */
  key?(row: R, context: Context): string | undefined
  /** The column of numbers that no two records share. Rows can exchange them. */
  unique?: keyof R & string
  /**
   * Stores what the cells of one row say. What the school has already isn't among them, unless the sheet needs it. Throwing
   * `wrong(…)` undoes what it wrote, names the row to the sender and goes on with the next. A row without an action comes only
   * where the empty one is among the sheet's.
   */
  load(context: Context, row: R, batch: Batch<R>): void
  /** What to tell of rows that the school has already, where somebody may have meant them to count once more. */
  idle?(rows: readonly R[]): string
  /** What the school holds now. */
  rows(context: Context, classId: string): Held<R>[]
}

/** As a sheet shows it. */
export function cellOf(value: Held<Given>[string]): Cell {
  if (typeof value === 'object' && value) return dayOf(value)
  return typeof value === 'boolean' ? String(value) : (value ?? '')
}

/** Cells as they go into a record: its schema makes dates and numbers of the texts. */
type Filled<T> = { [Field in keyof T]?: T[Field] | string | null | undefined }

/** Adds the record or changes the one that is there, by the rules of its kind. `null` empties a field. */
export function save<T extends Doc>(
  context: Context,
  kind: Kind<T>,
  known: Doc | undefined,
  cells: NoInfer<Filled<T>>,
  meant?: Meant,
) {
  const set = Object.fromEntries(Object.entries(cells).filter(([, value]) => value !== undefined))
  for (const [field, cell] of Object.entries(set)) assertWhole(cell, known?.[field as keyof Doc])
  return known
    ? update(context, kind, known._id, { set } as Change<T>, undefined, meant)
    : insert(context, kind, set as Partial<T>)
}

/** No cell takes away the zeros of a number that is on record. */
export function assertWhole(cell: unknown, known: unknown) {
  const problem = typeof cell === 'string' ? droppedZeros(cell, id => id === known) : undefined
  if (problem) throw wrong(problem)
}

/** What a cell stands for. It is still `null` where that was emptied, and nothing where it says nothing. */
export const read = <C extends string, T>(cell: C | null | undefined, meaning: (cell: C) => T) =>
  cell == null ? cell : meaning(cell)

/** What a value is after a cell has been heard: the cell's, none where that was emptied, or the same as before. */
export const after = <T>(cell: T | null | undefined, known: T | undefined) =>
  cell === undefined ? known : (cell ?? undefined)

/** A cell that may say nothing, but not empty what can't do without a value. */
export function unemptied<C>(cell: C | null | undefined, what: string) {
  if (cell === null) throw wrong(`${what} can’t be empty.`)
  return cell
}

/** What cells change of a class. What was emptied goes. */
export const changesIn = <T extends object>(cells: T) =>
  Object.fromEntries(
    Object.entries(cells).flatMap(([field, cell]) => (cell === undefined ? [] : [[field, cell ?? undefined]])),
  ) as { [Field in keyof T]?: Exclude<T[Field], null> }

/** A value that its column doesn't offer would have the row refused. It goes out as an empty cell, which keeps it. */
export const offered = ([, choices]: readonly [string, readonly string[]], value = '') =>
  choices.includes(value) ? value : ''

/** The list with this entry in place of the one that it corrects, or at its end. */
export const including = <T>(list: readonly T[], entry: T, corrects: (each: T) => boolean) =>
  list.some(corrects) ? list.map(each => (corrects(each) ? entry : each)) : [...list, entry]

/** The record that a cell names, or the row's refusal. */
export function found<T>(record: T | undefined, what: string): T {
  if (!record) throw wrong(`There is no ${what}.`)
  return record
}

/** The one that a typed id or code means, however it is written. One that has only lost its zeros is refused. */
function meant<T>(typed: string, find: (id: string) => T | undefined) {
  const one = find(typed)
  const problem = one ? undefined : droppedZeros(typed, find)
  if (problem) throw wrong(problem)
  return one
}

/** The record with this id or code, however it is written. Should two differ in nothing else, it is the one written so. */
export function alike<T extends Doc>(store: Records, kind: Kind<T>, field: keyof T & string, id: string) {
  const all = store.find<Kind>(kind, { [field]: { $alike: id } }) as T[]
  return all.find(each => each[field] === id) ?? all[0]
}

/** The same for whoever stores something by it. */
export const called = <T extends Doc>(store: Records, kind: Kind<T>, field: keyof T & string, typed: string) =>
  meant(typed, id => alike(store, kind, field, id))

/** Among the entries of a list that a record holds. */
export const calledIn = <T>(list: readonly T[] | undefined, field: keyof T, typed: string) =>
  meant(typed, id => list?.find(each => isSameId(each[field] as string | undefined, id)))

/** Somebody who is called quite otherwise has got into the row of another. */
export function assertCalled(id: string, name: string | null | undefined, owner: string | undefined) {
  if (name && owner && !shareWord(name, owner))
    throw wrong(
      `${id} isn’t called ${name}. Please check the id, or leave the name empty. A misspelt name is corrected on the record itself.`,
    )
}

/** By the number that the school knows them by. A name that stands beside it has to be theirs. */
export function studentNumbered(context: Context, studentID: string, name?: string | null) {
  const student = found(called(context.store, Students, 'studentID', studentID), `student ${studentID}`)
  assertCalled(studentID, name, student.studentName)
  return student
}
export function employeeNumbered(context: Context, teacherID: string, name?: string | null) {
  const employee = found(called(context.store, Employees, 'teacherID', teacherID), `employee ${teacherID}`)
  assertCalled(teacherID, name, employee.teacherName)
  return employee
}
