import { plainId } from '../ids.ts'
import { groupBy, sum } from '../sums.ts'
import type { LoadBatch, LoadOutcome } from './load.ts'
import { type SheetName, sheetOf } from './sheets.ts'

/** How many rows go to the service at once. While it takes them, everybody else waits. */
const most = 200

/**
 * The sheets that go in portions. The rows of one record go together, and say nothing of other records but for one column at most:
 * numbers that no two have.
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

/** The places of the rows that exchange their numbers. Each takes what another gives up, so they go together. */
function exchanging({ data, was = [] }: LoadBatch, column: number) {
  const [now, before] = [data, was].map(rows => data.map((_, place) => plainId(String(rows[place]?.[column] ?? ''))))
  const renumbered = Array.from(data.keys()).filter(place => now![place] !== before![place])
  const [taken, givenUp] = [now, before].map(numbers => new Set(renumbered.flatMap(place => numbers![place] || [])))
  return new Set(renumbered.filter(place => givenUp!.has(now![place]!) || taken!.has(before![place]!)))
}

/** The places of the rows by what is sent at once. */
function portionsOf(batch: LoadBatch): number[][] {
  const all = Array.from(batch.data.keys())
  const sheet = sheetOf(batch.dtype)
  const passedOn = sheet && divisible[sheet.name]
  if (passedOn === undefined || all.length <= most) return [all]
  const names = Object.keys(sheet!.columns)
  const together = exchanging(batch, names.indexOf(passedOn))
  const others = all.filter(place => !together.has(place))
  const places = (sheet!.record ?? sheet!.key).map(name => names.indexOf(name))
  const recordOf = (row: number) => plainId(places.map(place => batch.data[row]![place] ?? '').join(' ')) || row
  const portions = [[...together]]
  for (const rows of groupBy(others, recordOf).values())
    if (portions.at(-1)!.length + rows.length > most) portions.push([...rows])
    else portions.at(-1)!.push(...rows)
  return portions.filter(portion => portion.length)
}

/** Takes a long sheet to the service in portions, which `send` gets with their numbers, and answers as if it were one. */
export async function inPortions(
  batch: LoadBatch,
  send: (batch: LoadBatch, number: number) => LoadOutcome | Promise<LoadOutcome>,
): Promise<LoadOutcome> {
  const portions = portionsOf(batch)
  if (portions.length === 1) return send(batch, 0)
  const parts: LoadOutcome[] = []
  for (const [number, places] of portions.entries()) {
    const ofThese = <T>(rows: readonly T[]) => places.map(place => rows[place]!)
    const portion = { ...batch, data: ofThese(batch.data), ...(batch.was && { was: ofThese(batch.was) }) }
    const part = await send(portion, number)
    parts.push({ ...part, refused: part.refused.map(({ row, text }) => ({ row: places[row - 1]! + 1, text })) })
  }
  return outcomeOf(parts)
}

function outcomeOf(parts: readonly LoadOutcome[]): LoadOutcome {
  const notes = [...new Set(parts.flatMap(part => part.notes ?? []))]
  const odd = parts.flatMap(part => part.odd ?? [])
  const choice = parts.find(part => part.choice)?.choice
  return {
    loaded: sum(parts, part => part.loaded),
    passed: sum(parts, part => part.passed),
    refused: parts.flatMap(part => part.refused),
    changes: parts.flatMap(part => part.changes),
    added: parts.flatMap(part => part.added),
    gone: parts.flatMap(part => part.gone),
    ...(odd.length && { odd }),
    ...(notes.length && { notes }),
    ...(choice && { choice }),
  }
}
