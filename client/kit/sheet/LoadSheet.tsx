import { useSignal } from '@preact/signals'
import type { ComponentChildren } from 'preact'
import { titleOf } from '../../../contract/sheets/columns.ts'
import type { Cell, LoadBatch, LoadOutcome } from '../../../contract/sheets/load.ts'
import { needsAction } from '../../../contract/sheets/reading.ts'
import { namingIn, type SheetShape } from '../../../contract/sheets/sheets.ts'
import { state } from '../../core/person/state.ts'
import { outdatePickLists } from '../../core/school/pickLists.ts'
import { groundLData } from '../../core/service/deviceStore.ts'
import { sentences, textOf, toast } from '../../core/work/notices.ts'
import { useTask } from '../../core/work/tasks.ts'
import { Button } from '../Button.tsx'
import { mayDiscard } from '../discarding.ts'
import { Outcome } from './Outcome.tsx'
import { Sheet } from './Sheet.tsx'
import { heldIn, nothing, sendingOf, summaryOf } from './sending.ts'
import { type Send, storeSeen } from './storing.tsx'
import { useSheet } from './useSheet.ts'
import { loaded } from './words.ts'

interface Props {
  of: SheetShape
  /** What the rows are. The device keeps one copy of each kind for each school. */
  dtype: string
  /** What else they belong to, as with useKept: an exam, a subject. */
  about?: readonly unknown[]
  /** Offers to keep the rows on the device, and to bring them back. */
  keep?: boolean
  /** Brings the rows that the service holds. */
  load?: () => Promise<readonly unknown[][] | undefined>
  /** Says why these rows can't go to the service. Empty ones aren't among them. */
  refuse?: (rows: LoadBatch['data']) => string | undefined
  /** Takes the rows to the service by that press: first to see what they change there, and then to store it. */
  send?: Send
  /**
   * In place of it, for rows that come with files. Brought back, they are taken there again. `numbers` are those that the rows
   * have in the sheet. Answers nothing where the person goes back.
   */
  upload?: (batch: LoadBatch, numbers: readonly number[]) => Promise<LoadOutcome | undefined>
  done?: string
  /** What follows once something is stored. */
  after?: () => void
  /** More buttons. */
  children?: ComponentChildren
}

const isFilled = (row: readonly unknown[]) => row.some(cell => cell !== '')

/** A sheet whose rows go to the service together. It keeps those that the service doesn't take. */
export function LoadSheet({
  of,
  dtype,
  about = [],
  keep,
  load,
  refuse,
  send,
  upload,
  done = load ? loaded : 'Data Loaded.',
  after,
  children,
}: Props) {
  const { content: sheet } = useSheet([dtype, ...about], Object.values(of.columns), undefined, { naming: namingIn(of) })
  const batch = <T,>(data: T) => ({ type: 'inputdata' as const, schl: state.school!, dtype, data })
  const copy = { dtype, schl: state.school }
  /** The children of a class or a route are those who may have a fee of their own there. */
  const isRoll = 'feeId' in of.columns
  const store = () => groundLData.replace(copy, { ...batch(sheet.rows.map(row => row.cells)), was: heldIn(sheet) })
  const outcome = useSignal<LoadOutcome | undefined>(undefined)

  const mayReplace = () => !sheet.unsaved || mayDiscard()

  const save = useTask(async () => {
    toast.info('Please note data is stored locally, do not switch computers', 'Information')
    await store()
    sheet.saved()
  })
  const restore = async () => {
    const kept = groundLData.findOne(copy)
    if (!kept) toast.info('No Data stored', 'Note')
    else if (await mayReplace()) sheet.load(kept.data, kept.was)
  }
  const bring = useTask(
    async () => {
      if (!(await mayReplace())) return
      toast.info('Loading Data', 'Note')
      const rows = await load!()
      if (rows) sheet.load(rows, rows as Cell[][])
    },
    { failed: '' },
  )
  const update = useTask(
    async () => {
      const problem = refuse?.(sheet.values().filter(isFilled))
      if (problem) {
        toast.error(problem, 'Note')
        return false
      }
      const sending = sendingOf(sheet, of)
      if (sending.isEmpty) {
        toast.info('No row has been changed.', 'Note')
        return false
      }
      if (!sending.numbers.length) {
        const { refused, notes = [] } = sending.outcome(nothing)
        sheet.refuse(refused)
        toast.error([`In row ${refused[0]!.row}: ${refused[0]!.text}`, ...notes].reduce(sentences), 'Error')
        return false
      }
      toast.info('Please note a copy of data is stored locally', 'Information')
      await store()
      try {
        outcome.value = undefined
        const sent = { ...batch(sending.data), was: sending.was }
        const uploaded = await upload?.(sent, sending.numbers)
        if (upload && !uploaded) return false
        const { answer, isStored } = uploaded
          ? { answer: uploaded, isStored: true }
          : await storeSeen(sent, send!, sending.outcome)
        const told = sending.outcome(answer)
        if (!isStored) {
          sheet.refuse(told.refused)
          return false
        }
        const left = sending.left(told)
        if (!upload) sheet.taken(left)
        await store()
        sheet.keepOnly(left)
        outcome.value = told
        if (told.loaded) {
          outdatePickLists()
          after?.()
        }
        const first = sheet.refused.find(({ text }) => told.refused.some(each => each.text === text))
        if (first) throw new Error(sentences(`In row ${first.row}: ${first.text}`, summaryOf(told)))
        toast.success(done, 'Success')
      } catch (error) {
        toast.error(sentences('Some problem with Data load', textOf(error)), 'Error')
        return false
      }
    },
    { inParts: true },
  )

  return (
    <div class="grid grid-cols-1 gap-3">
      <Sheet of={sheet} height={1000} locked={bring.busy || update.busy} />
      {needsAction(of) && (
        <p class="text-base-content/70 text-sm">
          Only rows with a choice under “{titleOf(of.columns.action!)}” are loaded.
        </p>
      )}
      <Outcome of={outcome.value} left={sheet.refused} />
      {load && (
        <p class="text-base-content/70 text-sm">
          A cell that you leave empty changes nothing. One that you empty after "Load Application Data" empties what is
          stored. A row that you remove here stays stored.
        </p>
      )}
      {isRoll && (
        <p class="text-base-content/70 text-sm">
          Who joins without a DOJ joins today, or on the first day of the class or route if that is still to come.
          {'dol' in of.columns && ' Who leaves gets a DOL.'}
        </p>
      )}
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
