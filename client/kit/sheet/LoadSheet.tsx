import type { ComponentChildren } from 'preact'
import { useMemo } from 'preact/hooks'
import type { LoadBatch } from '../../../contract/setup/load.ts'
import { groundLData } from '../../core/deviceStore.ts'
import { textOf, toast } from '../../core/notices.ts'
import { state } from '../../core/state.ts'
import { useTask } from '../../core/tasks.ts'
import { Button } from '../Button.tsx'
import type { SheetColumn } from './columns.ts'
import { SheetRows } from './rows.ts'
import { Sheet } from './Sheet.tsx'

interface Props {
  columns: readonly SheetColumn[]
  /** What the rows are. The device keeps one copy of each kind. */
  dtype: string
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
export function LoadSheet({ columns, dtype, keep, load, refuse, send, children }: Props) {
  // What somebody typed stays until there are other columns, however often the screen describes the same ones.
  const sheet = useMemo(() => new SheetRows(columns), [dtype, JSON.stringify(columns)])
  const batch = (data: LoadBatch['data']): LoadBatch => ({ type: 'inputdata', schl: state.school!, dtype, data })
  const store = (rows: LoadBatch) => groundLData.replace({ dtype }, rows)

  const save = useTask(() => {
    toast.info('Please note data is stored locally, do not switch computers', 'Information')
    return store(batch(sheet.rows))
  })
  const restore = () => {
    const rows = groundLData.findOne({ dtype })?.data
    if (rows) sheet.load(rows)
    else toast.info('No Data stored', 'Note')
  }
  const bring = useTask(
    async () => {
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
