/*
 * Declares the calls that load rows into sheets and return the rows held, with the arguments each
 * one takes; general sheets, marks, events and bus routes have calls of their own.
 */
import {
  answers,
  classId,
  either,
  listOf,
  longText,
  method,
  number,
  object,
  oneOf,
  optional,
  school,
  text,
  unheeded,
  yesNo,
} from '../args.ts'
import { meant } from '../meant.ts'
import type { HeldRows, LoadOutcome } from './load.ts'
import { routeSheets } from './sheets.ts'

/**
 * Rows of cells. Null has to be allowed beside the values, because `readCell` takes it as the wish
 * to empty a field, unlike a blank.
 */
const data = listOf(listOf(either(longText, number, yesNo, oneOf(null)), 100), 20_000)
/**
 * `was` has the same shape as `data`, so a change to the cells allowed applies to both.
 */
export const batch = { type: optional(unheeded), schl: school, data, was: optional(data), meant: optional(meant) }

const signed = { ...batch, msgFrom: optional(unheeded) }
const ofRoute = { schl: school, dtype: oneOf(...Object.keys(routeSheets)), cls: classId }

/** Good rows are stored even where others are refused. */
export const methods = {
  load: method([object({ ...batch, dtype: text, cls: optional(classId) })], answers<LoadOutcome>()),
  loadmarks: method([object({ ...signed, dtype: oneOf('Results') })], answers<LoadOutcome>()),
  loadevents: method([object({ ...signed, dtype: oneOf('Events') })], answers<LoadOutcome>()),
  returnData: method([object({ schl: school, dtype: text, cls: optional(classId) })], answers<HeldRows>()),
  loadBus: method([object({ ...batch, ...ofRoute })], answers<LoadOutcome>()),
  returnDataBus: method([object(ofRoute)], answers<HeldRows>()),
  returnData1: method([object({ schl: school, dtype: oneOf('Events') })], answers<HeldRows>()),
}
