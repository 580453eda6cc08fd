import type { Meant } from '../../contract/meant.ts'
import { titleOf } from '../../contract/sheets/columns.ts'
import type { Cell, GivenCell, LoadOutcome } from '../../contract/sheets/load.ts'
import type { Given } from '../../contract/sheets/reading.ts'
import type { SheetShape } from '../../contract/sheets/sheets.ts'

type Row = readonly GivenCell[]

/** What a sheet sends. */
export interface Sent {
  data: readonly Row[]
  /** How the sender saw those rows that were brought to the sheet, with `null` for what isn't known. */
  was?: readonly Row[] | null | undefined
  meant?: Meant | null | undefined
}

const textOf = (cell: GivenCell | undefined) => String(cell ?? '')
const isSame = (one: GivenCell | undefined, other: GivenCell | undefined) => textOf(one) === textOf(other)

/**
 * The office brings the roll, and a teacher takes Diya off it. When the office then loads another roll number for her, she
 * stays off. Had the teacher changed that number too, the row would be refused: nobody overwrites what they haven't seen.
 * `held` answers with the rows as they are now, by the number of the row: what each of them was brought as. `isAnother` tells a
 * row that was made of this one and kept its number.
 */
export function broughtUpToDate(
  layout: SheetShape,
  { data, was }: Sent,
  heldNow: () => readonly (readonly Cell[])[],
  keyOf: (given: Given) => string | undefined,
  isAnother: (row: Given, was: Given) => boolean,
) {
  const refused: LoadOutcome['refused'] = []
  const held = new Map<number, Given>()
  if (!was?.some(shown => shown.length)) return { data, refused, held }
  const { ofWhom = {} } = layout
  const names = Object.keys(layout.columns)
  const given = (cells: Row): Given =>
    Object.fromEntries(names.flatMap((name, at) => (textOf(cells[at]) ? [[name, textOf(cells[at])]] : [])))
  const now = new Map(heldNow().map(cells => [keyOf(given(cells)), cells]))

  const upToDate = (cells: Row, place: number): Row => {
    const shown = was[place]
    if (!cells.length || !shown?.length) return cells
    const refuse = (what: string) => {
      refused.push({ row: place + 1, text: `${what} since it was loaded here. Please load the data again.` })
      return []
    }
    const current = now.get(keyOf(given(shown)))
    if (!current || isAnother(given(shown), given(current))) return refuse('Somebody else has changed or removed this')
    const hasMoved = (at: number) =>
      names[at] !== 'action' && shown[at] !== null && !isSame(current[at], shown[at]) && !isSame(current[at], cells[at])
    const isTouched = (at: number) => cells[at] !== '' && !isSame(cells[at], shown[at])
    const concerned = names.flatMap((name, at) => (isTouched(at) ? [at, names.indexOf(ofWhom[name] ?? name)] : []))
    const clash = concerned.find(hasMoved)
    if (clash !== undefined) return refuse(`Somebody else has changed ${titleOf(layout.columns[names[clash]!]!)}`)
    held.set(place + 1, given(current))
    return cells.map((cell, at) => (hasMoved(at) ? (current[at] ?? '') : cell))
  }
  return { data: data.map(upToDate), refused, held }
}
