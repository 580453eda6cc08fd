import { plainId } from '../ids.ts'
import { sum } from '../sums.ts'
import { changesOf, isOutcome, type LoadBatch, type LoadOutcome, noChanges } from './load.ts'
import { type SheetName, sheetOf } from './sheets.ts'

/** How many rows go to the service at once. While it takes them, everybody else waits. */
const most = 200

/**
 * The sheets that go in portions. Their rows say nothing of one another, but for one column of numbers at most, where a row may
 * take what another gives up.
 */
const divisible: Partial<Record<SheetName, string>> = {
  students: 'admissionNo',
  allRolls: '',
  allPassengers: '',
  studentTags: 'tagId',
  books: 'bookId',
  fines: '',
  outgoing: '',
  measurements: '',
  marks: '',
  checkUps: '',
}

/** The places of the rows that can be parted anywhere, in this order: a number can be taken once it is free. The others go together. */
function separable({ data, was = [] }: LoadBatch, column: number): Set<number> {
  const textsIn = (rows: LoadBatch['data']) => data.map((_, place) => plainId(String(rows[place]?.[column] ?? '')))
  const [now, before] = [textsIn(data), textsIn(was)]
  const givenUp = new Set(before.filter((text, place) => text && text !== now[place]))
  const takers = new Map(now.flatMap((text, place) => (text ? [[text, place]] : [])))
  const takerFrom = (place: number) => (before[place] === now[place] ? undefined : takers.get(before[place]!))
  // Where they go round in a circle, none is free.
  const inOrder = new Set<number>()
  for (const first of now.keys())
    if (!givenUp.has(now[first]!))
      for (let next: number | undefined = first; next !== undefined && !inOrder.has(next); next = takerFrom(next))
        inOrder.add(next)
  return inOrder
}

/** The places of the rows by what is sent at once. */
function portionsOf(batch: LoadBatch): number[][] {
  const all = Array.from(batch.data.keys())
  const sheet = sheetOf(batch.dtype)
  const passedOn = sheet && divisible[sheet.name]
  if (passedOn === undefined || all.length <= most) return [all]
  const apart = separable(batch, Object.keys(sheet!.columns).indexOf(passedOn))
  const portions = [all.filter(place => !apart.has(place))]
  for (let from = 0; from < apart.size; from += most) portions.push([...apart].slice(from, from + most))
  return portions.filter(portion => portion.length)
}

/** Takes a long sheet to the service in portions, which `send` gets with their numbers, and answers as if it were one. */
export async function inPortions(
  batch: LoadBatch,
  send: (batch: LoadBatch, number: number) => Promise<unknown>,
): Promise<unknown> {
  const portions = portionsOf(batch)
  if (portions.length === 1) return send(batch, 0)
  const parts: LoadOutcome[] = []
  for (const [number, places] of portions.entries()) {
    const ofThese = <T>(rows: readonly T[]) => places.map(place => rows[place]!)
    const portion = { ...batch, data: ofThese(batch.data), ...(batch.was && { was: ofThese(batch.was) }) }
    const told = await send(portion, number)
    const part = isOutcome(told) ? told : { loaded: places.length, passed: 0, refused: [], ...noChanges }
    parts.push({ ...part, refused: part.refused.map(({ row, text }) => ({ row: places[row - 1]! + 1, text })) })
  }
  return outcomeOf(parts)
}

function outcomeOf(parts: readonly LoadOutcome[]): LoadOutcome {
  const notes = [...new Set(parts.flatMap(part => part.notes ?? []))]
  const choice = parts.find(part => part.choice)?.choice
  return {
    loaded: sum(parts, part => part.loaded),
    passed: sum(parts, part => part.passed),
    refused: parts.flatMap(part => part.refused),
    ...changesOf(parts),
    ...(notes.length && { notes }),
    ...(choice && { choice }),
  }
}
