import { isSameId, plainId } from '../../contract/ids.ts'
import { titleOf } from '../../contract/sheets/columns.ts'
import type { Doubts, HeldRows, LoadOutcome } from '../../contract/sheets/load.ts'
import { type Given, keyIn, readSheet } from '../../contract/sheets/reading.ts'
import { classSheets, type SheetLayout, sheetOf } from '../../contract/sheets/sheets.ts'
import { changeMembership } from '../classes/members/membership.ts'
import type { Rolls } from '../classes/members/rolls.ts'
import { type Failure, inHalves } from '../core/records/inHalves.ts'
import { newId, type Records } from '../core/records/records.ts'
import { type Context, Refused, staff, wrong } from '../core/rights/access.ts'
import { byName, type Offer } from '../core/wire/service.ts'
import { changesBetween } from './changes.ts'
import { olderCells } from './former.ts'
import { broughtUpToDate, type Sent } from './meanwhile.ts'
import { cellOf, type Sheet } from './sheets.ts'

interface Query {
  dtype: string
  cls?: string | undefined
}
/** Hands each sheet to the feature that answers its kind. Throws when two claim one. */
export function loaderFor(offers: readonly Offer[]): Offer {
  const sheets = byName(offers.map(offer => offer.sheets as Record<string, Sheet> | undefined))

  function open(context: Context, { dtype, cls }: Query) {
    const layout = sheetOf(dtype)
    const sheet = layout && sheets.get(layout.name)
    if (!context.is(sheet?.who ?? ['admin'])) throw new Refused()
    if (!layout || !sheet) throw wrong('This kind of sheet can’t be loaded here.')
    const aClass = classSheets.includes(dtype) ? context.classOf(cls, 'staff') : sheet.classOf?.(context, cls)
    return { layout, sheet, classId: aClass?._id ?? '' }
  }

  const load = staff((context, batch: Query & Sent) => loadSheet(context, open(context, batch), batch))
  const returnData = staff((context, query: Query): HeldRows => ({ alist: heldRows(context, open(context, query)) }))

  const doubtsIn = staff((context, { data, ...query }: Query & Sent) =>
    doubtsAbout(context, open(context, query), data),
  )

  return {
    methods: {
      doubtsIn,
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
  const { currYear } = context.school()
  const keyOf = (given: Given) => {
    // A row that names no year is about the running one.
    const row = 'year' in layout.columns ? { ...given, year: given.year ?? currYear } : given
    const isWhole = layout.needs.every(name => row[name])
    return plainId(sheet.key && isWhole ? sheet.key(row, context) : keyIn(layout, row))
  }
  const isAnother = (row: Given, was: Given) => !!sheet.added?.(row, was)
  const before = heldRows(context, opened)
  const { data, refused: overtaken, held } = broughtUpToDate(layout, sent, () => before, keyOf, isAnother)
  const read = readSheet(layout, data, keyOf)
  const { sound, passed, repeated } = read
  if (!sound.length && !read.refused.length && !overtaken.length)
    throw wrong(passed.length ? 'No row has an action in its "Check" cell.' : 'The sheet is empty.')
  const rows = sound.map(({ given }) => given)
  const notes = new Set<string>()
  const note = (text: string) => void notes.add(text)
  const meant = sent.meant ?? 'change'
  context.isSlip = meant === 'slip'
  const load = ({ row, given }: Line, rolls: Rolls) => {
    const was = held.get(row)
    const added = was && meant === 'change' ? sheet.added?.(given, was) : undefined
    if (was && !added) assertStillAbout(opened, given, was)
    sheet.load(context, added ?? given, { rolls, classId, rows, was: added ? undefined : was, meant, note })
  }
  const loadUnit = (unit: readonly Line[], rolls: Rolls) => {
    const lines = unit.length > 1 ? [...unit.map(line => freeing(sheet, line)), ...unit] : unit
    for (const line of lines) load(line, rolls)
  }
  const refused = sound.length ? loadTogether(context.store, inUnits(sheet, sound, held), loadUnit) : []
  return {
    loaded: sound.length - refused.length,
    passed: passed.length,
    refused: [...overtaken, ...read.refused, ...refused].sort((one, other) => one.row - other.row),
    ...changesBetween(layout, before, heldRows(context, opened)),
    ...(repeated.length && { repeated: repeated.length }),
    ...(notes.size && { notes: [...notes] }),
  }
}

/** A row that was brought corrects its record. Where a record can't become another one, the row says so. */
function assertStillAbout({ layout, sheet }: Opened, given: Given, was: Given) {
  const changed = layout.key.filter(name => given[name] !== undefined && !isSameId(given[name] ?? '', was[name] ?? ''))
  const fixed = changed.find(name => !sheet.corrects?.includes(name))
  if (fixed)
    throw wrong(
      `${titleOf(layout.columns[fixed]!)}: ${was[fixed] || 'an empty cell'} can’t become ${given[fixed] || 'empty'} in a row that was loaded. Use a new row for that. What is stored stays until somebody deletes it.`,
    )
}

type Line = ReturnType<typeof readSheet>['sound'][number]

/** What is loaded whole or not at all: each row for itself, but together those that exchange their numbers. */
function inUnits({ unique = [] }: Sheet, lines: readonly Line[], held: ReadonlyMap<number, Given>): Line[][] {
  const exchanging = new Set<Line>()
  for (const name of unique) {
    const before = ({ row }: Line) => plainId(held.get(row)?.[name] ?? '')
    const renumbered = lines.filter(
      line => line.given[name] && before(line) && !isSameId(line.given[name], before(line)),
    )
    const takers = new Map(renumbered.map(line => [plainId(line.given[name]!), line]))
    for (const line of renumbered) {
      const taker = takers.get(before(line))
      if (taker) exchanging.add(line).add(taker)
    }
  }
  const others = lines.flatMap(line => (exchanging.has(line) ? [] : [[line]]))
  return exchanging.size ? [...others, [...exchanging]] : others
}

/** The row with numbers that nobody has, so that another one can take its own. */
function freeing({ unique = [] }: Sheet, { row, given }: Line): Line {
  const numbers = unique.flatMap(name => (given[name] ? [[name, newId()]] : []))
  return { row, given: { ...given, ...Object.fromEntries(numbers) } }
}

type Refusals = LoadOutcome['refused']

/** Loads the rows in one change of the classes, which are written once. What is refused only then names no row by itself. */
function loadTogether(
  store: Records,
  units: readonly (readonly Line[])[],
  load: (unit: readonly Line[], rolls: Rolls) => void,
): Refusals {
  const refused: Failure<readonly Line[]>[] = []
  const late = inHalves(store, units, some => {
    refused.push(
      ...changeMembership(store, rolls => some.flatMap(unit => inHalves(store, [unit], () => load(unit, rolls)))),
    )
  })
  return [...refused, ...late].flatMap(({ one: unit, error }) => {
    if (!(error instanceof Refused)) throw error
    const together = unit.length > 1 ? ' Rows that exchange their numbers are loaded together or not at all.' : ''
    return unit.map(({ row }) => ({ row, text: error.message + together }))
  })
}

export function heldRows(context: Context, { layout, sheet, classId }: Opened) {
  const names = Object.keys(layout.columns)
  return sheet.rows(context, classId).map(row => names.map(name => cellOf(row[name])))
}

function doubtsAbout(context: Context, { layout, sheet, classId }: Opened, data: Sent['data']): Doubts {
  const { store } = context
  const lines = readSheet(layout, data).sound
  return {
    older: changeMembership(store, rolls =>
      olderCells(store, layout, lines, given => sheet.stored?.(context, given, { rolls, classId })),
    ),
    repeated: lines.flatMap(({ given }) => sheet.repeats?.(context, given) ?? []),
    redated: lines.filter(({ given }) => sheet.redates?.(context, given)).length,
  }
}
