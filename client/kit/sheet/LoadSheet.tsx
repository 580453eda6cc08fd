import { useSignal } from '@preact/signals'
import type { ComponentChildren } from 'preact'
import {
  type Cell,
  type Doubts,
  isOutcome,
  type LoadBatch,
  type LoadOutcome,
  noChanges,
} from '../../../contract/sheets/load.ts'
import { inPortions } from '../../../contract/sheets/portions.ts'
import { readSheet } from '../../../contract/sheets/reading.ts'
import { namingIn, type SheetShape } from '../../../contract/sheets/sheets.ts'
import { state } from '../../core/person/state.ts'
import { groundLData } from '../../core/service/deviceStore.ts'
import { textOf, toast } from '../../core/work/notices.ts'
import { useTask } from '../../core/work/tasks.ts'
import { Button } from '../Button.tsx'
import { mayDiscard } from '../discarding.ts'
import { Outcome, stays, summaryOf, type Told } from './Outcome.tsx'
import { askAboutOlder, askBefore } from './questions.ts'
import { Sheet } from './Sheet.tsx'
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
  /** Asks the service what only the sender can say of these rows. */
  doubtsIn?: (rows: LoadBatch['data']) => Promise<Doubts>
  /** Says why these rows can't go to the service. Empty ones aren't among them. */
  refuse?: (rows: LoadBatch['data']) => string | undefined
  /**
   * Takes the rows to the service; `numbers` are those that they have in the sheet. A text that it answers is said in place of
   * `done`; a `LoadOutcome` tells of each row, by its place in the batch.
   */
  send: (batch: LoadBatch, numbers: readonly number[]) => Promise<unknown>
  done?: string
  /** The rows come with something that the sheet doesn't show, such as files: brought back, they are loaded again. */
  again?: boolean
  /** More buttons. */
  children?: ComponentChildren
}

const none: Doubts = { older: [], repeated: [], redated: 0 }
const nothing: LoadOutcome = { loaded: 0, passed: 0, refused: [], ...noChanges }
const isFilled = (row: readonly unknown[]) => row.some(cell => cell !== '')

/** A sheet whose rows go to the service together. It keeps those that the service doesn't take. */
export function LoadSheet({
  of,
  dtype,
  about = [],
  keep,
  load,
  doubtsIn,
  refuse,
  send,
  done = loaded,
  again,
  children,
}: Props) {
  const sheet = useSheet([dtype, ...about], Object.values(of.columns), undefined, { naming: namingIn(of) })
  const batch = <T,>(data: T) => ({ type: 'inputdata' as const, schl: state.school!, dtype, data })
  const copy = { dtype, schl: state.school }
  /** The children of a class or a route are those who may have a fee of their own there. */
  const isRoll = 'feeId' in of.columns
  const store = () => groundLData.replace(copy, { ...batch(sheet.rows.map(row => row.cells)), was: sheet.was })
  const outcome = useSignal<Told | undefined>(undefined)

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
  const isUnchanged = () => {
    if (sheet.said().some(row => row.length)) return false
    toast.info(['No row has been changed.', stays(sheet.takenOut)].filter(Boolean).join(' '), 'Note')
    return true
  }
  const update = useTask(async () => {
    const problem = sheet.leftOut[0] ?? refuse?.(sheet.values().filter(isFilled))
    if (problem) {
      toast.error(problem, 'Note')
      return false
    }
    sheet.date()
    if (isUnchanged()) return false
    toast.info('Please note a copy of data is stored locally', 'Information')
    await store()
    try {
      const doubts = (await doubtsIn?.(sheet.said())) ?? none
      if (!(await askAboutOlder(sheet, doubts.older, of)) || isUnchanged()) return false
      const said = sheet.said()
      const answers = await askBefore(sheet, said, of, dtype, doubts)
      if (!answers) return false
      outcome.value = undefined
      const { sound, refused, passed, repeated } = readSheet(of, said)
      // By their numbers, the rows that the service doesn't get or doesn't take, and why.
      const left = new Map([...refused.map(({ row, text }) => [row, text] as const), ...sheet.problems.value])
      const loadable = sound.flatMap(({ row }) => (left.has(row) ? [] : row))
      // Where no row says what to do, the service objects to them all.
      const numbers = loadable.length || left.size ? loadable : passed
      const ofThese = <T,>(rows: readonly T[]) => numbers.map(row => rows[row - 1]!)
      const sent = { ...batch(ofThese(said)), was: ofThese(sheet.was), ...answers }
      const answer = numbers.length ? await inPortions(sent, portion => send(portion, numbers)) : nothing
      const told = {
        ...(isOutcome(answer) ? answer : { ...nothing, loaded: loadable.length }),
        passed: passed.length,
        repeated: repeated.length,
      }
      for (const { row, text } of told.refused) left.set(numbers[row - 1]!, text)
      const reasons = [...left.values()]
      for (const row of passed) left.set(row, 'The "Check" cell is empty.')
      for (const row of repeated)
        left.set(row, 'It repeats another row word for word. What is meant twice needs something to tell it apart.')
      const { takenOut } = sheet
      if (!again) sheet.taken(left)
      await store()
      sheet.keepOnly(left)
      if (reasons.length || isOutcome(answer)) outcome.value = { ...told, refused: reasons.length, takenOut }
      const first = sheet.refused.find(({ text }) => reasons.includes(text))
      if (first) throw new Error(`in row ${first.row}: ${first.text} ${summaryOf(outcome.value!)}`)
      toast.success(typeof answer === 'string' ? answer : done, 'Success')
    } catch (error) {
      toast.error(`Some problem with Data load ${textOf(error)}`, 'Error')
      return false
    }
  })

  return (
    <div class="grid grid-cols-1 gap-3">
      <Sheet of={sheet} height={1000} locked={bring.busy || update.busy} />
      {outcome.value && <Outcome of={outcome.value} left={sheet.refused} />}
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
