import type { Who } from '../../contract/access.ts'
import type { Change } from '../../contract/change.ts'
import type { Doc } from '../../contract/collections.ts'
import type { CalendarDate } from '../../contract/days.ts'
import type { Kind } from '../../contract/kind.ts'
import { Employees, Students } from '../../contract/people/kinds.ts'
import type { SheetKey, sheetLayouts } from '../../contract/setup/sheets.ts'
import type { Records } from '../core/records/store.ts'
import { type Context, wrong } from '../core/rights/access.ts'
import { insert, update } from '../core/rights/writes.ts'
import type { Rolls } from './members/rolls.ts'

/** What it takes to answer a kind of sheet. A file of any feature exports `sheets`; `masterSheets.ts` is the model. */
export type Sheets = { [K in SheetKey]?: Sheet<Row<K>> }

type Columns<K extends SheetKey> = (typeof sheetLayouts)[K]['columns']
type CellOf<Column> = Column extends readonly [string, readonly (infer Choice)[]] ? Choice | '' : string

/** A row by the names of its columns: trimmed texts, empty where the cell is. Only a lenient list lets others in. */
export type Row<K extends SheetKey> = { -readonly [Name in keyof Columns<K>]: CellOf<Columns<K>[Name]> }

/** A row on its way back to the sheet. Its action stays empty. */
export type Held<R> = { [Name in keyof R]?: string | number | boolean | CalendarDate | undefined }

/** What all rows of a sheet share. */
interface Batch {
  /** For changes of classes, which are written once after the last row. They aren't undone: make them last in a row. */
  rolls: Rolls
  /** For the sheets of one class. */
  classId: string
}

export interface Sheet<R = Record<string, string>> {
  /** Administrators, unless it says otherwise. */
  who?: Who
  /** For the sheet of one route: answers it, or refuses the asker. */
  classOf?(context: Context, classId: string | undefined): Doc
  /** The cells without which a row is refused. */
  needs: readonly (keyof R & string)[]
  /** What tells a row from all others. An insert of what the school holds already then erases nothing that it leaves empty. */
  key?(row: R, context: Context): string
  /**
   * Stores one row, so that loading it again changes nothing. Throwing `wrong(…)` undoes what it wrote, names the row to
   * the sender and goes on with the next. A row without an action comes only where the empty one is among the sheet's.
   */
  load(context: Context, row: R, batch: Batch): void
  /** What the school holds now. */
  rows(context: Context, classId: string): Held<R>[]
}

/** Cells as they go into a record: its schema makes dates and numbers of the texts. */
type Filled<T> = { [Field in keyof T]?: T[Field] | string | undefined }

/** Adds the record or overwrites the one that is there, by the rules of its kind. An empty cell empties its field. */
export function save<T extends Doc>(
  context: Context,
  kind: Kind<T>,
  known: Doc | undefined,
  cells: NoInfer<Filled<T>>,
) {
  const set = Object.fromEntries(Object.entries(cells).filter(([, value]) => value !== undefined))
  return known ? update(context, kind, known._id, { set } as Change<T>) : insert(context, kind, set as Partial<T>)
}

/** The cells that say something. */
export const filledIn = (row: Record<string, string>) =>
  Object.fromEntries(Object.entries(row).filter(([, cell]) => cell))

/** The `key` of records whose code is kept in capitals. */
export const byCode = ({ code }: { code: string }) => code.toUpperCase()

/** A value that its column doesn't offer would have the row refused. It goes out as an empty cell, which has to keep it. */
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

/** The record with this id or code, however it is written. Should two differ in nothing else, it is the one written so. */
export function called<T extends Doc>(
  store: Records,
  kind: Kind<T>,
  field: keyof T & string,
  typed: string,
): T | undefined {
  const alike = store.find<Kind>(kind, { [field]: { $alike: typed } }) as T[]
  return alike.find(each => each[field] === typed) ?? alike[0]
}

/** By the number that the school knows them by. */
export const studentNumbered = ({ store }: Context, studentID: string) =>
  found(called(store, Students, 'studentID', studentID), `student ${studentID}`)
export const employeeNumbered = ({ store }: Context, teacherID: string) =>
  found(called(store, Employees, 'teacherID', teacherID), `employee ${teacherID}`)
