import type { ComponentChildren } from 'preact'
import type { LoadBatch } from '../../../contract/setup/load.ts'
import { groundLData } from '../../core/deviceStore.ts'
import { textOf, toast } from '../../core/notices.ts'
import { state } from '../../core/state.ts'
import { useTask } from '../../core/tasks.ts'
import { Button } from '../Button.tsx'
import { mayDiscard } from '../discarding.ts'
import type { SheetColumn } from './columns.ts'
import { Sheet } from './Sheet.tsx'
import { useSheet } from './useSheet.ts'

interface Props {
  columns: readonly SheetColumn[]
  /** What the rows are. The device keeps one copy of each kind. */
  dtype: string
  /** What else they belong to, as with useKept: an exam, a subject. */
  about?: readonly unknown[]
  /** Offers to keep the rows on the device, and to bring them back. */
  keep?: boolean
  /** Brings the rows that the service holds. */
  load?: () => Promise<readonly unknown[][] | undefined>
  /** Says why these rows can't go to the service. */
  refuse?: (rows: LoadBatch['data']) => string | undefined
  /** Takes the rows to the service. A text that it answers is said in place of the usual one. */
  send: (batch: LoadBatch) => Promise<unknown>
  /** More buttons. */
  children?: ComponentChildren
}

const loaded = 'Data Loaded. Please check using "Load Application Data" to see if all data is loaded!'

/** A sheet whose rows go to the service all at once. */
export function LoadSheet({ columns, dtype, about = [], keep, load, refuse, send, children }: Props) {
  const sheet = useSheet([dtype, ...about], columns)
  const batch = (data: LoadBatch['data']): LoadBatch => ({ type: 'inputdata', schl: state.school!, dtype, data })
  const store = (rows: LoadBatch) => groundLData.replace({ dtype }, rows)

  const mayReplace = () => !sheet.unsaved || mayDiscard()

  const save = useTask(async () => {
    toast.info('Please note data is stored locally, do not switch computers', 'Information')
    await store(batch(sheet.rows))
    sheet.saved()
  })
  const restore = async () => {
    const rows = groundLData.findOne({ dtype })?.data
    if (!rows) toast.info('No Data stored', 'Note')
    else if (await mayReplace()) sheet.load(rows)
  }
  const bring = useTask(
    async () => {
      if (!(await mayReplace())) return
      toast.info('Loading Data', 'Note')
      const rows = await load!()
      if (rows) sheet.load(rows)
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
    if (keep) {
      toast.info('Please note a copy of data is stored locally', 'Information')
      await store(rows)
    }
    try {
      const answer = await send(rows)
      toast.success(typeof answer === 'string' ? answer : loaded, 'Success')
      sheet.clearAll()
    } catch (error) {
      toast.error(`Some problem with Data load ${textOf(error)}`, 'Error')
      return false
    }
  })

  return (
    <div class="grid grid-cols-1 gap-3">
      <Sheet of={sheet} height={1000} locked={bring.busy || update.busy} />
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
