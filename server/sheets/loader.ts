import { plainId } from '../../contract/ids.ts'
import type { Meant } from '../../contract/meant.ts'
import type { GivenCell, HeldRows, LoadOutcome } from '../../contract/sheets/load.ts'
import { type Given, keyIn, readSheet } from '../../contract/sheets/reading.ts'
import { type SheetLayout, sheetOf } from '../../contract/sheets/sheets.ts'
import { changeMembership } from '../classes/members/membership.ts'
import type { Rolls } from '../classes/members/rolls.ts'
import { type Failure, inHalves } from '../core/records/inHalves.ts'
import { newId, type Records } from '../core/records/records.ts'
import { type Context, Refused, staff, wrong } from '../core/rights/access.ts'
import { byName, type Offer } from '../core/wire/service.ts'
import { changesBetween } from './changes.ts'
import { type Line, newsIn } from './meanwhile.ts'
import { cellOf, type Held, type Sheet } from './sheets.ts'

interface Query {
  dtype: string
  cls?: string | undefined
}

/** What a sheet sends. */
interface Sent {
  data: readonly (readonly GivenCell[])[]
  /** How the sender saw those rows that were brought to the sheet, with `null` for what isn't known. */
  was?: readonly (readonly GivenCell[])[] | null | undefined
  meant?: Meant | null | undefined
}

/** Hands each sheet to the feature that answers its kind. Throws when two claim one. */
export function loaderFor(offers: readonly Offer[]): Offer {
  const sheets = byName(offers.map(offer => offer.sheets as Record<string, Sheet> | undefined))

  function open(context: Context, { dtype, cls }: Query) {
    const layout = sheetOf(dtype)
    const sheet = layout && sheets.get(layout.name)
    if (!context.is(sheet?.who ?? ['admin'])) throw new Refused()
    if (!layout || !sheet) throw wrong('This kind of sheet can’t be loaded here.')
    return { layout, sheet, classId: sheet.classOf?.(context, cls)._id ?? '' }
  }

  const load = staff((context, batch: Query & Sent) => loadSheet(context, open(context, batch), batch))
  const returnData = staff((context, query: Query): HeldRows => ({ alist: heldRows(context, open(context, query)) }))

  return {
    methods: {
      load,
      loadmarks: load,
      loadmedi: load,
      loadevents: load,
      loadBus: load,
      returnData,
      returnDataBus: returnData,
      returnData1: returnData,
    },
  }
}

/** A sheet that the asker may load. */
interface Opened {
  layout: SheetLayout
  sheet: Sheet
  classId: string
}

export function loadSheet(context: Context, opened: Opened, sent: Sent): LoadOutcome {
  const { layout, sheet, classId } = opened
  const keyOf = keysFor(context, opened)
  const { sound, refused, passed } = readSheet(layout, sent.data, keyOf)
  if (!sound.length && !refused.length)
    throw wrong(
      passed.length
        ? 'No row has an action in its "Check" cell. Please choose one for each row that is to be stored.'
        : 'The sheet is empty.',
    )

  const before = heldTexts(context, opened)
  const { lines, overtaken, idle } = newsIn(layout, sound, sent.was, before, keyOf)
  const news = new Map(lines.map(({ row, given }) => [row, given]))
  const notes = new Map<string, string[]>()
  let choice: LoadOutcome['choice']
  const batch = {
    classId,
    rows: sound.map(({ row, given }) => news.get(row) ?? given),
    note(text: string, whom: string[] = []) {
      notes.set(text, [...new Set([...(notes.get(text) ?? []), ...whom])])
    },
    meant(words?: Record<Meant, string>) {
      choice ??= words
      return sent.meant ?? 'change'
    },
  }
  if (idle.length && sheet.idle) batch.note(sheet.idle(idle))
  const failed = loadTogether(context.store, sheet, lines, ({ given, said, was }, rolls) =>
    sheet.load(context, given, { ...batch, rolls, said, was }),
  )
  failed.push(...overtaken)
  return {
    loaded: sound.length - failed.length,
    passed: passed.length,
    refused: [...refused, ...failed].sort((one, other) => one.row - other.row),
    ...changesBetween(layout, before, heldTexts(context, opened)),
    ...(notes.size && { notes: [...notes].map(([text, whom]) => [text, whom.join(', ')].filter(Boolean).join(' ')) }),
    ...(choice && { choice }),
  }
}

/** What rows are about. */
function keysFor(context: Context, { layout, sheet }: Opened) {
  const { currYear } = context.school()
  return (given: Given) => {
    // A row that names no year is about the running one.
    const row = 'year' in layout.columns && !given.year ? { ...given, year: currYear } : given
    const isWhole = !!sheet.key && layout.needs.every(name => row[name])
    return plainId(isWhole ? sheet.key!(row, context) : keyIn(layout, row))
  }
}

/**
 * What is loaded whole or not at all: each row for itself, after the one whose number it takes, and together those whose numbers go
 * round in a circle.
 */
function inUnits({ unique }: Sheet, lines: readonly Line[]): (readonly Line[])[] {
  const numberIn = (cells: Given | undefined) => plainId((unique && cells?.[unique]) ?? '')
  const holders = new Map(
    lines.flatMap(line => {
      const gives = line.given[unique!] !== undefined && numberIn(line.held) !== numberIn(line.given)
      return gives ? [[numberIn(line.held), line]] : []
    }),
  )
  holders.delete('')
  const units: (readonly Line[])[] = []
  const placed = new Set<Line>()
  for (const line of lines) {
    const chain: Line[] = []
    let next: Line | undefined = line
    while (next && !placed.has(next)) {
      placed.add(next)
      chain.push(next)
      next = holders.get(numberIn(next.given))
    }
    const circle = next && chain.includes(next) ? chain.splice(chain.indexOf(next)) : []
    if (circle.length) units.push(circle)
    units.push(...chain.reverse().map(each => [each]))
  }
  return units
}

/** Loads the rows in one change of the classes, which are written once. What is refused only then names no row by itself. */
function loadTogether(store: Records, sheet: Sheet, lines: readonly Line[], load: (line: Line, rolls: Rolls) => void) {
  const refused: Failure<readonly Line[]>[] = []
  /** Of a circle, the row that is refused. */
  const culprits = new Map<readonly Line[], number>()
  const loadUnit = (unit: readonly Line[], rolls: Rolls) => {
    const [first] = unit
    // Each takes the number of the next one, and the last that of the first.
    if (unit.length > 1) load({ ...first!, given: { ...first!.given, [sheet.unique!]: newId() } }, rolls)
    for (const line of unit.toReversed()) {
      culprits.set(unit, line.row)
      load(line, rolls)
    }
    culprits.delete(unit)
  }
  const late = inHalves(store, inUnits(sheet, lines), some => {
    refused.push(
      ...changeMembership(store, rolls => some.flatMap(unit => inHalves(store, [unit], () => loadUnit(unit, rolls)))),
    )
  })
  return [...refused, ...late].flatMap(({ one: unit, error }) => {
    if (!(error instanceof Refused)) throw error
    const culprit = culprits.get(unit)
    return unit.map(({ row }) => ({
      row,
      text: (culprit ?? row) === row ? error.message : 'It exchanges its number with a row that is refused.',
    }))
  })
}

export function heldRows(context: Context, { layout, sheet, classId }: Opened) {
  const names = Object.keys(layout.columns)
  return sheet.rows(context, classId).map(row => names.map(name => cellOf(row[name])))
}

const texts = new WeakMap<object, Given>()

/**
 * The same by the names of the columns, without those that are empty, and what the row is called where no column says that. A record
 * that nobody has changed has the same ones again.
 */
function heldTexts(context: Context, { layout, sheet, classId }: Opened) {
  const names = new Set([...Object.keys(layout.columns), 'name'])
  const textsIn = (row: Held<Given>): Given => {
    const said: Given = {}
    for (const name of names) {
      const text = String(cellOf(row[name]))
      if (text) said[name] = text
    }
    texts.set(row, said)
    return said
  }
  return sheet.rows(context, classId).map(row => texts.get(row) ?? textsIn(row))
}
