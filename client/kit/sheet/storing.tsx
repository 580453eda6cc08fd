import type { Meant } from '../../../contract/meant.ts'
import { consequencesIn, type Outlook } from '../../../contract/outlook.ts'
import type { LoadBatch, LoadOutcome } from '../../../contract/sheets/load.ts'
import { inPortions } from '../../../contract/sheets/portions.ts'
import { type Call, callAsSeen, outlookOn } from '../../core/service/connection.ts'
import { ServiceError } from '../../core/service/press.ts'
import { asking } from '../../core/work/actions.ts'
import { ask, textOf } from '../../core/work/notices.ts'
import { Changes, type ChangesProps } from './Changes.tsx'
import { nothing } from './sending.ts'

/** Says a batch to the service: at first only to learn what it would do. */
export type Send = (batch: LoadBatch, press: Call) => Promise<LoadOutcome>

/** What people read before they store it; some of it only they can tell. */
type Shown = ChangesProps['of'] & Pick<LoadOutcome, 'choice'>

/**
 * Shows what would change, and lets the person store it or go back. Answers what is meant by it: where the list doesn't ask that, it
 * changes now.
 */
export async function showFirst(
  { choice, ...of }: Shown,
  { title = 'This is what changes', beside = [] as string[], value = undefined as Meant | undefined } = {},
): Promise<Meant | undefined> {
  const text = <Changes of={of} beside={beside} />
  if (![of.changes, of.added, of.gone, beside].some(some => some.length)) {
    await ask({ title: 'Nothing would change', text, confirm: 'Back' })
    return undefined
  }
  const storing = { text, confirm: 'Store', cancel: 'Back', firm: true }
  if (choice) return asking.meant(title, choice, { ...storing, value })()
  return (await ask({ title, ...storing })) && (value ?? 'change')
}

/**
 * Stores a list as somebody has seen it: where something else would happen by then, or by what the person has answered, that is shown
 * again. `inSheet` tells of the rows by the numbers that they have there. Answers what became of them, or would have where the person
 * goes back.
 */
export async function storeSeen(batch: LoadBatch, send: Send, inSheet: (answer: LoadOutcome) => LoadOutcome) {
  const outlooks: Outlook[] = []
  /** What the service answered to the portions that it has taken. */
  const stored = new Map<number, LoadOutcome>()
  let title: string | undefined
  let meant: Meant | undefined
  const inTurn = (how: Parameters<typeof inPortions>[1]) => inPortions({ ...batch, meant }, how)
  /** Where the task ends between two portions, the rows of the others stay in the sheet. */
  const soFar = async (why: string) => {
    const left = ({ data }: LoadBatch) => ({ ...nothing, refused: data.map((_, at) => ({ row: at + 1, text: why })) })
    return { answer: await inTurn((portion, number) => stored.get(number) ?? left(portion)), isStored: true }
  }
  for (;;) {
    const seen = await inTurn((portion, number) => {
      const look: Call = async (method, ...args) => {
        const outlook = await outlookOn(method, ...args)
        outlooks[number] = outlook
        return outlook.result
      }
      return stored.has(number) ? nothing : send(portion, look)
    })
    const ahead = outlooks.filter((_, number) => !stored.has(number))
    const beside = consequencesIn({ told: ahead.flatMap(each => each.told), owes: ahead.flatMap(each => each.owes) })
    const before = meant
    meant = await showFirst(inSheet(seen), { title, beside, value: before })
    if (!meant) return stored.size ? soFar('This was not stored.') : { answer: seen, isStored: false }
    try {
      const answer = await inTurn(async (portion, number) => {
        stored.set(number, stored.get(number) ?? (await send(portion, callAsSeen(outlooks[number]!))))
        return stored.get(number)!
      })
      return { answer, isStored: true }
    } catch (error) {
      const isOvertaken = error instanceof ServiceError && error.outlook
      if (!isOvertaken && stored.size) return soFar(textOf(error))
      if (!isOvertaken) throw error
      title =
        meant === (before ?? 'change')
          ? 'Something else has been stored since: this is what changes now'
          : 'So this is what changes'
    }
  }
}
