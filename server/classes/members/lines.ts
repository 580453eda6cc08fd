import { isDeepStrictEqual } from 'node:util'
import { hasLeft, isOverBy, type StObj } from '../../../contract/classes/classyear.ts'
import { type AnyDay, dateOf, dayOf, formatDay, isWithin, today } from '../../../contract/days.ts'
import { wrong } from '../../core/rights/refusals.ts'
import { defined, endedOn, endOf, isToCome, type Said } from './stays.ts'

/** The lists of a class have one line for each student and each employee. Here these are entered, ended and struck out. */

type Line = Pick<StObj, '_id' | 'doj' | 'dol'>

/**
 * Puts somebody on the list, where what isn't given stays as it is; `first` is the day of joining for want of another. Answers
 * whether nobody was there until now.
 */
export function enter<T extends Line>(
  list: T[],
  given: Said<T>,
  first = dateOf(today()),
  asKept = (line: T, _known: T | undefined) => line,
) {
  const place = list.findIndex(each => each._id === given._id)
  const known = list[place]
  const isNew = !known || hasLeft(known) || isOverBy(known, given.doj ?? undefined)
  // A row with a day of leaving, or with an emptied one, corrects the known stay.
  const begins = isNew && !(known && given.dol !== undefined)
  const said = { ...known, ...(begins && { doj: first, dol: null }), ...defined(given) }
  const wanted = Object.fromEntries(Object.entries(said).filter(([, value]) => value != null)) as unknown as T
  if (given.dol && !isWithin(given.dol, wanted.doj, undefined))
    throw wrong(`The day of leaving can’t be before that of joining, ${formatDay(wanted.doj)}.`)
  const line = asKept(wanted, known)
  if (!known) list.push(line)
  else if (!isDeepStrictEqual(line, known)) list[place] = line
  return isNew || isToCome(known)
}

/** Puts in the place of somebody's line what is left of it. Answers whether that is anything else. */
export function revise(list: Line[], id: string, rest: (line: Line) => Line | undefined) {
  const place = list.findIndex(each => each._id === id)
  const line = list[place]
  const left = line && rest(line)
  if (line) list.splice(place, 1, ...(left ? [left] : []))
  return left !== line
}

export const end = (list: Line[], id: string, on: AnyDay) =>
  revise(list, id, line => (hasLeft(line) ? line : endedOn(line, on)))

/** Who was to leave stays after all. */
export const keep = (list: Line[], id: string) =>
  revise(list, id, line => (hasLeft(line) ? line : defined({ ...line, dol: undefined })))

/** No stay outlasts the last day at the school. */
export function endBy(list: Line[], id: string, on: AnyDay, corrected: AnyDay | undefined) {
  const follows = (line: Line) => !isOverBy(line, on) || (!!corrected && dayOf(line.dol!) === endOf(line, corrected))
  revise(list, id, line => (follows(line) ? endedOn(line, on) : line))
}

export function restore<T extends Line>(list: T[], line: T) {
  const place = list.findIndex(each => each._id === line._id)
  if (place < 0) list.push(line)
  else list[place] = line
}

export const strike = (list: Line[], id: string) => revise(list, id, () => undefined)
