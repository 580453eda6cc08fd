import { isSameId } from '../../contract/ids.ts'
import { readCell, titleOf } from '../../contract/sheets/columns.ts'
import type { GivenCell, LoadOutcome } from '../../contract/sheets/load.ts'
import type { Given, readSheet } from '../../contract/sheets/reading.ts'
import type { SheetShape } from '../../contract/sheets/sheets.ts'

/** A row that has something to say. */
export interface Line {
  row: number
  given: Given
  /** All that its sender says there, also what is so already. */
  said: Given
  /** The same as the school has it now. */
  held: Given | undefined
  /** That, where its sender has seen it. */
  was: Given | undefined
}

/**
 * What rows have to say that isn't so already. The office brings the roll, and a teacher gives Diya another bus stop. When the
 * office then loads another roll number for her, the stop stays. Had the teacher changed that number too, the row would be
 * refused: nobody overwrites what they haven't seen.
 */
export function newsIn(
  layout: SheetShape,
  sound: ReturnType<typeof readSheet>['sound'],
  brought: readonly (readonly GivenCell[])[] | null | undefined,
  before: readonly Given[],
  keyOf: (given: Given) => string,
) {
  const names = Object.keys(layout.columns)
  const known = new Map(before.map(held => [keyOf(held), held]))
  // What isn't known of it is `null`.
  const shownRows = (brought ?? []).map((cells): Given | undefined =>
    cells.length
      ? Object.fromEntries(names.map((name, at) => [name, cells[at] == null ? null : String(cells[at])]))
      : undefined,
  )
  const lines: Line[] = []
  const overtaken: LoadOutcome['refused'] = []
  /** What the school has already. */
  const idle: Given[] = []
  for (const { row, given: typed } of sound) {
    const there = shownRows[row - 1]
    const isAnother = (name: string) => !isSameId(typed[name] ?? '', there![name] ?? '')
    // Another's id was typed over the one that was brought: the row is about that one by now, and empties nothing.
    const isOther =
      !!there &&
      ((layout.record ?? layout.key).some(isAnother) || (layout.key.some(isAnother) && known.has(keyOf(typed))))
    const given = isOther ? withoutBlanks(typed) : typed
    const shown = isOther ? undefined : there
    const held = known.get(keyOf(shown ?? given))
    const { news, said = given, changed } = compared(layout, given, held, shown)
    if (changed)
      overtaken.push({
        row,
        text: `${changed} Please load the data again.`,
      })
    else if (news) lines.push({ row, given: news, said, held, was: shown && held })
    else idle.push(typed)
  }
  return { lines, overtaken, idle }
}

const withoutBlanks = (given: Given): Given =>
  Object.fromEntries(Object.entries(given).filter(([, cell]) => cell !== null))

function compared(
  { columns, key, record = key, apart = [], needs, ofWhom = {} }: SheetShape,
  given: Given,
  held: Given | undefined,
  shown: Given | undefined,
): { news?: Given; said?: Given; changed?: string } {
  if (!held)
    return shown ? { changed: 'What was loaded or stored here has another number now, or is gone.' } : { news: given }
  const isSame = (name: string, text: string) =>
    text === (given[name] ?? '') || readCell(columns[name]!, text).value === given[name]
  const hasMoved = (name: string) => !!shown && shown[name] !== null && (shown[name] ?? '') !== (held[name] ?? '')
  const naming = shown ? record : key
  const whole = [...needs, ...key, ...apart]
  const news: Given = {}
  const said: Given = {}
  let isNews = !!given.action?.startsWith('D')
  for (const name of Object.keys(columns)) {
    const isTouched = given[name] !== undefined && !(shown && isSame(name, shown[name] ?? ''))
    if (isTouched) said[name] = given[name]
    if (name === 'action' || naming.includes(name)) news[name] = given[name]
    else if (isTouched && !isSame(name, held[name] ?? '')) {
      const moved = [name, ofWhom[name] ?? name].find(hasMoved)
      if (moved) return { changed: `Somebody else has changed ${titleOf(columns[moved]!)} since it was loaded here.` }
      news[name] = given[name]
      isNews = true
    } else if (whole.includes(name)) news[name] = held[name]
  }
  return isNews ? { news, said } : {}
}
