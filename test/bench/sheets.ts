import { today } from '../../contract/days.ts'
import type { HeldRows, LoadBatch } from '../../contract/sheets/load.ts'
import { inPortions } from '../../contract/sheets/portions.ts'
import { isOfSchool, sheetKeys, sheetOf } from '../../contract/sheets/sheets.ts'
import { connectTo } from '../client.ts'
import type { School } from '../server.ts'
import { done, timed, waitingTeacher } from './measure.ts'

const common = { schl: 'GRN' }

/** Brings each of the school's sheets and sends it back whole. The store has given something to every student before. */
export async function slowestSheet(school: School) {
  const principal = await connectTo(school, 'principal')
  const load = (dtype: string, data: LoadBatch['data']) =>
    inPortions({ type: 'inputdata', ...common, dtype, data }, batch => done(principal.call('load', batch)))
  const rowsOf = async (dtype: string) =>
    ((await principal.call('returnData', { ...common, dtype })).result as HeldRows | undefined)?.alist ?? []

  const place = Object.keys(sheetOf('1')!.columns).indexOf('studentID')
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
    const action = (columns.action as unknown as [string, readonly string[]])[1].find(each => !!each)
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
