import { plainId } from '../ids.ts'
import { isOutcome, type LoadBatch, type LoadOutcome } from './load.ts'
import { type SheetName, sheetOf } from './sheets.ts'

/** How many rows go to the service at once. While it takes them, everybody else waits. */
const most = 250

/**
 * The sheets that go in portions. Their rows say nothing of one another, but for one column at most: there a row may take what
 * another gives up, as two children who change places in a class.
 */
const divisible: Partial<Record<SheetName, string | undefined>> = {
  students: 'admissionNo',
  allRolls: 'studentID',
  allPassengers: 'studentID',
  studentTags: 'tagId',
  books: 'bookId',
  fines: undefined,
  outgoing: undefined,
  measurements: undefined,
  marks: undefined,
  checkUps: undefined,
}

/** Tells the rows that give up what another one takes, or take it. They are known by their places. */
function exchanging({ data, was = [] }: LoadBatch, column: number) {
  const textsIn = (rows: LoadBatch['data']) => data.map((_, place) => plainId(String(rows[place]?.[column] ?? '')))
  const [now, before] = [textsIn(data), textsIn(was)]
  const isGivenUp = (text: string, place: number) => !!text && text !== now[place]
  const [givenUp, named] = [new Set(before.filter(isGivenUp)), new Set(now)]
  return (place: number) => givenUp.has(now[place]!) || (isGivenUp(before[place]!, place) && named.has(before[place]!))
}

/** The places of the rows by what goes together. */
function portionsOf(batch: LoadBatch): number[][] {
  const places = Array.from(batch.data.keys())
  const sheet = sheetOf(batch.dtype)
  if (places.length <= most || !sheet || !(sheet.name in divisible)) return [places]
  const isExchanged = exchanging(batch, Object.keys(sheet.columns).indexOf(divisible[sheet.name] ?? ''))
  const others = places.filter(place => !isExchanged(place))
  // All much alike: a class that numbers its children anew is told from the one on record by many rows, not by the last few.
  const size = Math.ceil(others.length / Math.ceil(others.length / most))
  const portions = [places.filter(isExchanged)]
  for (let from = 0; from < others.length; from += size) portions.push(others.slice(from, from + size))
  return portions.filter(portion => portion.length)
}

/** Takes a long sheet to the service in portions, and answers as if it were one. */
export async function inPortions(batch: LoadBatch, send: (batch: LoadBatch) => Promise<unknown>): Promise<unknown> {
  const portions = portionsOf(batch)
  if (portions.length === 1) return send(batch)
  const whole: LoadOutcome = { loaded: 0, passed: 0, refused: [] }
  for (const places of portions) {
    const ofThese = <T>(rows: readonly T[]) => places.map(place => rows[place]!)
    const told = await send({ ...batch, data: ofThese(batch.data), ...(batch.was && { was: ofThese(batch.was) }) })
    const { loaded, refused } = isOutcome(told) ? told : { loaded: places.length, refused: [] }
    whole.loaded += loaded
    whole.refused.push(...refused.map(({ row, text }) => ({ row: places[row - 1]! + 1, text })))
  }
  return whole
}
