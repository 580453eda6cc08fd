/*
 * Corrects names of subjects and terms through their sheets and compares the records that bear
 * them before and after. `read` copies the records, `differing` gives the ids of those that aren't
 * equal, and an empty list means that nothing changed beyond what was expected. The tests share
 * one store, and the last two put back the names they change.
 */
import { isDeepStrictEqual } from 'node:util'
import { beforeAll, expect, test } from 'vitest'
import { Classes } from '../../contract/classes/kinds.ts'
import { ClassDays } from '../../contract/diary/kinds.ts'
import type { Kind } from '../../contract/kind.ts'
import { TeachingSlots, TimetablePeriods } from '../../contract/planning/kinds.ts'
import { MarkSheets, ResultSheets } from '../../contract/results/kinds.ts'
import { type Cells, sheetFor } from '../sheets/testing.ts'
import { sampleSchool } from '../testing.ts'

/** A name that was never right is corrected wherever it stood for this subject or term, and nowhere else. */

const { store, as, classNamed } = sampleSchool()
let office: Awaited<ReturnType<typeof as>>
beforeAll(async () => {
  office = await as('principal')
})
/**
 * Call this inside a test only, since `office` is set in `beforeAll`.
 */
const sheet = (dtype: string) => sheetFor(office, dtype)

type Read = Map<string, unknown>

/** Summaries are made anew. In the others somebody has written the name, or loaded it with marks from elsewhere. */
const aside = 'lastUpdateDt observationDate description descriptionA descriptionLong reference resType resDetail'.split(
  ' ',
)

/** All that people read the names in, by the records' ids. */
const read = (change = (text: string) => text): Read => {
  const kinds = [ResultSheets, MarkSheets, ClassDays, TimetablePeriods, TeachingSlots]
  const records = kinds.flatMap(kind => store.find<Kind>(kind))
  const ofNames = (field: string, value: unknown) => (aside.includes(field) ? undefined : value)
  // `change` gets the whole record as text, so it reaches names at any depth. Parsing makes
  // copies, which later writes to the store can't alter.
  return new Map(records.map(each => [each._id, JSON.parse(change(JSON.stringify(each, ofNames)))]))
}
const differing = (one: Read, other: Read) =>
  [...one].flatMap(([id, each]) => (isDeepStrictEqual(each, other.get(id)) ? [] : id))

test.each<[string, string, Cells, Cells]>([
  ['subject', '6', { code: 'ENG2', subject: 'English' }, { subject: 'English Literature' }],
  ['term', '7', { code: 'PRE', desc: 'Half-Yearly Examination' }, { desc: 'Pre-Board' }],
])(
  'a new %s that was copied from another gets its own name, and the other keeps its own',
  async (_, dtype, copy, own) => {
    const { load, correct } = sheet(dtype)
    await load([copy])
    // Read after the copy is loaded, when two records bear the same name. Nothing here belongs to
    // the copy yet, so correcting it must leave all of this alone.
    const before = read()
    expect(await correct(row => row.code === copy.code, own)).toEqual([])
    expect(differing(before, read())).toEqual([])
  },
)

test.each([
  ['subjects', '6', 'subject', 'HIN', 'MAT'],
  ['terms', '7', 'desc', 'UT1', 'HALF'],
])('%s whose names stood the wrong way round change places everywhere', async (_, dtype, field, ...codes) => {
  const { load, held } = sheet(dtype)
  const rows = (await held()).filter(row => codes.includes(`${row.code}`)).map(({ action, ...row }): Cells => row)
  // The names follow the order of the held rows, not that of `codes`; the exchange works either
  // way round.
  const [one, other] = rows.map(row => `${row[field]}`) as [string, string]
  const exchanged = rows.map((row, place) => ({ ...row, [field]: place ? one : other }))
  // Both names are replaced in one pass; one after the other, the second replacement would also
  // turn back what the first had just written. The names go into the pattern as they are, so they
  // must have no characters with a meaning there.
  const exchange = (text: string) =>
    text.replaceAll(new RegExp(`${one}|${other}`, 'g'), name => (name === one ? other : one))
  // Both are read before the load: `expected` is the present state with the names exchanged in the
  // text.
  const [before, expected] = [read(), read(exchange)]
  expect(await load(exchanged, rows, 'slip')).toMatchObject({ loaded: 2, refused: [] })
  expect(differing(expected, read())).toEqual([])
  expect(await load(rows, exchanged, 'slip')).toMatchObject({ loaded: 2, refused: [] })
  expect(differing(before, read())).toEqual([])
})

test('a subject that a class had under the name of another leaves that one its own when it is put right', async () => {
  const { correct } = sheet('6')
  const before = read()
  const isArt = ({ code }: Cells) => code === 'ART'
  expect(await correct(isArt, { subject: 'Computer Science' }, 'change')).toEqual([])
  const { _id, subList } = classNamed('5')
  // The list keeps its content but is a new array, so the class is written while ART still bears
  // the other name.
  await office.update(Classes, _id, { set: { subList: [...subList!] } })
  expect(await correct(isArt, { subject: 'Art and Craft' }, 'slip')).toEqual([])
  expect(differing(before, read())).toEqual([])
})
