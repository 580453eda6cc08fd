import { beforeAll, expect, test } from 'vitest'
import { SheetRows } from '../../client/kit/sheet/rows.ts'
import { heldIn, newsIn } from '../../client/kit/sheet/sending.ts'
import { Classes } from '../../contract/classes/kinds.ts'
import { type Cache, collections } from '../../contract/collections.ts'
import { addDays } from '../../contract/days.ts'
import type { Cell } from '../../contract/sheets/load.ts'
import { classSheets, namingIn, routeSheets, sheetKeys, sheetOf } from '../../contract/sheets/sheets.ts'
import { sampleSchool } from '../testing.ts'

/** What clerks do with every sheet, by the sheet that they see and the service that takes it. */

const { store, as, classNamed } = sampleSchool()
let office: Awaited<ReturnType<typeof as>>
beforeAll(async () => {
  office = await as('principal')
})

function desk(dtype: string) {
  const { columns } = sheetOf(dtype)!
  const naming = namingIn(sheetOf(dtype)!)
  const route = store.find(Classes, { typeOfClass: 'BusRoute' }).find(aClass => aClass.busStop?.length)!._id
  const cls = classSheets.includes(dtype) ? classNamed('5')._id : routeSheets[dtype] ? route : undefined
  const isBook = dtype === 'book'
  return {
    naming,
    columns: Object.values(columns),
    open: () => new SheetRows(Object.values(columns), [], naming),
    held: async (): Promise<Cell[][]> =>
      isBook
        ? office.call('returnLibBook', { schl: 'GRN' })
        : (await office.call('returnData', { schl: 'GRN', dtype, cls })).alist,
    async send(sheet: SheetRows): Promise<number> {
      const rows = newsIn(sheet).flatMap((row, at) => (row.length ? at : []))
      if (!rows.length) return 0
      const batch = {
        schl: 'GRN',
        data: rows.map(at => newsIn(sheet)[at]!),
        was: rows.map(at => heldIn(sheet)[at]!),
        meant: 'slip',
      } as const
      // Where no row can be loaded, the service says why.
      const answer = isBook
        ? office.call('loadLibBook', { ...batch, dtype: 'book' })
        : office.call('load', { ...batch, dtype, cls })
      return answer.then(
        ({ loaded }) => loaded,
        () => 0,
      )
    },
  }
}

const texts = (rows: readonly (readonly unknown[])[]) => rows.map(row => row.map(String))
const inOrder = (rows: readonly (readonly unknown[])[]) => rows.map(row => row.join('|')).sort()
const counts = () => (Object.keys(collections) as Cache[]).map(cache => [cache, store.count(cache)])

/** The same, a little otherwise, as a correction has it: in each sheet something that no other has made. */
function another(text: string, dtype: string) {
  if (/^\d{4}-\d\d-\d\d$/.test(text)) return addDays(text, 1)
  if (/^\d\d:\d\d$/.test(text)) return '05:55'
  const own = sheetKeys.indexOf(dtype)
  return /^\d+$/.test(text) ? `${Number(text) + 700 + own}` : `${text}Q${own}`
}

test.each(sheetKeys)(
  'sheet %s is brought, sorted, pasted over in part, loaded twice and corrected in its keys',
  async dtype => {
    const { naming, columns, open, held, send } = desk(dtype)
    const before = await held()
    expect(before.length).toBeGreaterThan(0)
    const [check, actions] = columns[0]!
    const marked = (row: string[]) =>
      check === 'Check' ? row.with(0, (actions as string[]).find(each => /^[IU]/.test(each))!) : row

    // A list that comes back in another order, and one that says only what its rows are about.
    const sheet = open()
    sheet.load(before, before)
    sheet.sort(2, true)
    sheet.paste({ row: 0, column: 0 }, texts(before).reverse())
    const { key: keys } = naming
    const named = texts(before).map(row => row.map((text, at) => (keys.includes(at) ? text : '')))
    sheet.paste({ row: before.length, column: 0 }, named.slice(0, 7))
    await send(sheet)
    expect(inOrder(await held())).toEqual(inOrder(before))

    const load = async () => {
      const copy = open()
      copy.paste({ row: 0, column: 0 }, texts(before).map(marked))
      expect(await send(copy)).toBeGreaterThan(0)
      expect(inOrder(await held())).toEqual(inOrder(before))
      return counts()
    }
    const stored = await load()
    expect(await load()).toEqual(stored)

    for (const column of keys) {
      const [now, corrected] = [await held(), open()]
      const row = now.findIndex(cells => cells[column] !== '')
      if (row < 0) continue
      corrected.load(now, now)
      corrected.type({ row, column }, another(String(now[row]![column]), dtype))
      if (check === 'Check') corrected.type({ row, column: 0 }, marked([''])[0]!)
      await send(corrected)
      // What stood there is still the same, and may have got company. A lesson gives way to one that meets it, and what the cell says
      // of a record is corrected.
      const { key, record = key } = sheetOf(dtype)!
      const isCorrected = !record.includes(Object.keys(sheetOf(dtype)!.columns)[column]!)
      const stays = dtype === '9' || isCorrected ? now.toSpliced(row, 1) : now
      expect(inOrder(await held())).toEqual(expect.arrayContaining(inOrder(stays)))
    }
  },
)
