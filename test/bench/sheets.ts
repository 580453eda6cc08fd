/*
 * Measures the sheets in two ways: really loading them, and only asking what a load would change.
 * Both read the rows that the school holds, put an action in the first cell and send them back in
 * portions. In both, a teacher in another process measures how long others have to wait meanwhile.
 */
import { today } from '../../contract/days.ts'
import type { HeldRows, LoadBatch, LoadOutcome } from '../../contract/sheets/load.ts'
import { inPortions } from '../../contract/sheets/portions.ts'
import { isOfSchool, sheetKeys, sheetOf } from '../../contract/sheets/sheets.ts'
import { connectTo } from '../client.ts'
import type { School } from '../server.ts'
import { done, shownFirst, timed, waitingTeacher } from './measure.ts'

const common = { schl: 'GRN' }

/** Brings each of the school's sheets and sends it back whole. The store has given something to every student before. */
export async function slowestSheet(school: School) {
  const principal = await connectTo(school, 'principal')
  const load = (dtype: string, data: LoadBatch['data']) =>
    inPortions(
      { type: 'inputdata', ...common, dtype, data },
      batch => done(principal.call('load', batch)) as Promise<LoadOutcome>,
    )
  const rowsOf = async (dtype: string) =>
    ((await principal.call('returnData', { ...common, dtype })).result as HeldRows | undefined)?.alist ?? []

  // The columns stand in the same order as the cells of a row, so this index can be used on the
  // rows directly.
  const place = Object.keys(sheetOf('1')!.columns).indexOf('studentID')
  // These two bring in DIARY9 before sheet 53 names it for each student. They are not timed.
  await load('51', [['I', 'DIARY9', 'Diary']])
  await load('52', [['I', '', 'DIARY9', '', '10000', today(), '20']])
  const longestWait = await waitingTeacher(school.address)
  const found = [
    {
      title: 'Goods for each student',
      time: await timed(async () =>
        load(
          '53',
          (await rowsOf('1')).map(row => ['I', '', 'DIARY9', '', '1', today(), row[place]!]),
        ),
      ),
    },
  ]
  for (const dtype of sheetKeys.filter(isOfSchool)) {
    const { title, columns } = sheetOf(dtype)!
    // The first choice for the action that is not empty. It replaces the first cell of each row:
    // with “I”, a row of x, a, b goes back as I, a, b.
    const action = (columns.action as unknown as [string, readonly string[]])[1].find(each => !!each)
    // Fetching the rows is part of the time, as well as sending them.
    const time = await timed(async () =>
      load(
        dtype,
        (await rowsOf(dtype)).map(([, ...cells]) => [action!, ...cells]),
      ),
    )
    found.push({ title, time })
  }
  const wait = await longestWait()
  principal.close()
  return { ...found.sort((one, other) => other.time - one.time)[0]!, longestWait: wait }
}

/** Shows what a list would change: another religion for one student, and for each of them. */
export async function shownList(school: School) {
  const principal = await connectTo(school, 'principal')
  const { result } = await principal.call('returnData', { ...common, dtype: '1' })
  const religion = Object.keys(sheetOf('1')!.columns).indexOf('religion')
  // Each row gets a value of its own, Religion 0, Religion 1 and so on, so no two rows ask for the
  // same one.
  const rows = (result as HeldRows).alist.map(([, ...cells], at) => ['I', ...cells].with(religion, `Religion ${at}`))
  // The outcome is taken from the outlook, so that the portions can go on as they do after a real
  // load.
  const outlookOn = async (batch: LoadBatch) =>
    (await shownFirst(principal, 'call', 'load', [batch])).result as LoadOutcome
  const show = (data: LoadBatch['data']) =>
    timed(() => inPortions({ type: 'inputdata', ...common, dtype: '1', data }, outlookOn))
  const longestWait = await waitingTeacher(school.address)
  // Showing comes back without the load being confirmed, so the full list is then measured on the
  // same data.
  const one = await show(rows.slice(0, 1))
  const all = await show(rows)
  const wait = await longestWait()
  principal.close()
  return { one, all, longestWait: wait }
}
