import {
  answers,
  day,
  form,
  id,
  listOf,
  method,
  moment,
  object,
  oneOf,
  optional,
  publication,
  school,
  unheeded,
} from '../args.ts'
import { meant } from '../meant.ts'
import { batch } from '../sheets/calls.ts'
import type { Cell, LoadOutcome } from '../sheets/load.ts'
import {
  type AgingRow,
  type Book,
  idlibAssignSchema,
  type Lending,
  type LibraryDays,
  type WaitingRow,
} from './books.ts'
import type { GateReport } from './gate.ts'

/** The school; the book by its record's id, its number and its title. */
const book = [school, id, unheeded, unheeded] as const

export const methods = {
  libgetretdays: method([school], answers<LibraryDays>()),

  // At the desk

  libAssignUpd: method([form(idlibAssignSchema)]),
  /** The hold on a book. */
  getLibBookReserveDetails: method([school, id], answers<Lending>()),
  /** Turns that hold into a loan, due on the day that begins at the given moment. */
  allocateResLibBook: method([school, moment, unheeded, object({ _id: id })]),
  /** Who has a book or holds it, and who waits for it. */
  libBookOut: method([school, id], answers<{ out?: Lending; waiting: string[] }>()),
  /**
   * Takes a book back: from the loan or hold that the desk was shown. It hasn't come back if that was a slip, or is to go on.
   * Not to be confused with `returnLibBook`.
   */
  returnlibBook: method([...book, optional(id), optional(meant)]),
  delLibBook: method([school, id]),

  // For everybody. The last argument is a person's key.

  reservelibBook: method([...book, day, id]),
  requestlibBook: method([...book, unheeded, id]),
  removeLibBookReserve: method([school, id, unheeded, unheeded]),
  removeLibBookRequest: method([school, id, unheeded]),

  // Reports and jobs

  getlibBookListExcel: method([school], answers<Book[]>()),
  /** All loans, the longest overdue first. */
  getlibBookListAgeRep: method([school, unheeded], answers<AgingRow[]>()),
  getlibBookReqRep: method([school, oneOf('Reserved', 'Requested')], answers<WaitingRow[]>()),
  notifyDefaulterLibBookSkl: method([school, unheeded], answers<string>()),
  cleanReserveLibBookSkl: method([school, unheeded], answers<string>()),

  /** The catalogue as the rows of its sheet. */
  returnLibBook: method([object({ schl: school })], answers<Cell[][]>()),
  loadLibBook: method([object({ ...batch, dtype: oneOf('book'), dt: optional(unheeded) })], answers<LoadOutcome>()),

  /** Both days are included. */
  getRegisterData: method([object({ schoolId: school, startDate: day, endDate: day })], answers<GateReport>()),
}

export const publications = {
  libBookList: publication([school]),
  libBookListAll: publication([school]),
  /** The loans, holds and requests of these students and employees. */
  libBookRequest: publication([school, listOf(id, 100)]),
  gateRegisterSub: publication([school, day]),
}
