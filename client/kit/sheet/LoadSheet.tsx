import { useSignal } from '@preact/signals'
import type { ComponentChildren } from 'preact'
import type { LoadBatch, LoadOutcome } from '../../../contract/setup/load.ts'
import { state } from '../../core/person/state.ts'
import { groundLData } from '../../core/service/deviceStore.ts'
import { textOf, toast } from '../../core/work/notices.ts'
import { useTask } from '../../core/work/tasks.ts'
import { Button } from '../Button.tsx'
import { mayDiscard } from '../discarding.ts'
import type { SheetColumn } from './columns.ts'
import { isOutcome, Outcome, summaryOf } from './Outcome.tsx'
import { Sheet } from './Sheet.tsx'
import { useSheet } from './useSheet.ts'
import { loaded } from './words.ts'

interface Props {
  columns: readonly SheetColumn[]
  /** What the rows are. The device keeps one copy of each kind for each school. */
  dtype: string
  /** What else they belong to, as with useKept: an exam, a subject. */
  about?: readonly unknown[]
  /** Offers to keep the rows on the device, and to bring them back. */
  keep?: boolean
  /** Brings the rows that the service holds. */
  load?: () => Promise<readonly unknown[][] | undefined>
  /** Says why these rows can't go to the service. */
  refuse?: (rows: LoadBatch['data']) => string | undefined
  /** Takes the rows to the service. A text that it answers is said in place of `done`; a `LoadOutcome` is shown. */
  send: (batch: LoadBatch) => Promise<unknown>
  done?: string
  /** More buttons. */
  children?: ComponentChildren
}

/** A sheet whose rows go to the service all at once. */
export function LoadSheet({ columns, dtype, about = [], keep, load, refuse, send, done = loaded, children }: Props) {
  const sheet = useSheet([dtype, ...about], columns)
  const batch = (data: LoadBatch['data']): LoadBatch => ({ type: 'inputdata', schl: state.school!, dtype, data })
  const copy = { dtype, schl: state.school }
  const store = (rows: LoadBatch) => groundLData.replace(copy, rows)
  const outcome = useSignal<LoadOutcome | undefined>(undefined)

  const mayReplace = () => !sheet.unsaved || mayDiscard()

  const save = useTask(async () => {
    toast.info('Please note data is stored locally, do not switch computers', 'Information')
    await store(batch(sheet.rows))
    sheet.saved()
  })
  const restore = async () => {
    const rows = groundLData.findOne(copy)?.data
    if (!rows) toast.info('No Data stored', 'Note')
    else if (await mayReplace()) sheet.load(rows)
  }
  const bring = useTask(
    async () => {
      if (!(await mayReplace())) return
      toast.info('Loading Data', 'Note')
      const rows = await load!()
      if (rows) sheet.bring(rows)
    },
    { failed: '' },
  )
  const update = useTask(async () => {
    const rows = batch(sheet.values())
    const problem = refuse?.(rows.data)
    if (problem) {
      toast.error(problem, 'Note')
      return false
    }
    const data = sheet.touched()
    if (!data.some(row => row.length)) {
      toast.info('No row has been changed.', 'Note')
      return false
    }
    toast.info('Please note a copy of data is stored locally', 'Information')
    await store(rows)
    try {
      outcome.value = undefined
      const answer = await send({ ...rows, data })
      if (isOutcome(answer)) {
        outcome.value = answer
        const [first] = answer.refused
        if (first) throw new Error(`in row ${first.row}: ${first.text} ${summaryOf(answer)}`)
      }
      toast.success(typeof answer === 'string' ? answer : done, 'Success')
      sheet.clearAll()
    } catch (error) {
      toast.error(`Some problem with Data load ${textOf(error)}`, 'Error')
      return false
    }
  })

  return (
    <div class="grid grid-cols-1 gap-3">
      <Sheet of={sheet} height={1000} locked={bring.busy || update.busy} />
      {outcome.value && <Outcome of={outcome.value} />}
      <div class="flex flex-wrap gap-2">
        {keep && (
          <>
            <Button look="soft" onClick={save}>
              Save
            </Button>
            <Button look="soft" onClick={restore}>
              Load Saved Data
            </Button>
          </>
        )}
        {load && (
          <Button look="soft" busy={bring.busy} onClick={bring}>
            Load Application Data
          </Button>
        )}
        <Button busy={update.busy} onClick={update}>
          Update Application
        </Button>
        {children}
      </div>
    </div>
  )
}
