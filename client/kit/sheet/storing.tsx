import type { Answer, Method, Methods } from '../../../contract/index.ts'
import type { Meant } from '../../../contract/meant.ts'
import { consequencesIn, type Outlook } from '../../../contract/outlook.ts'
import type { LoadBatch, LoadOutcome } from '../../../contract/sheets/load.ts'
import { inPortions } from '../../../contract/sheets/portions.ts'
import { callAsSeen, outlookOn } from '../../core/service/connection.ts'
import { ServiceError } from '../../core/service/press.ts'
import { asking } from '../../core/work/actions.ts'
import { ask, textOf } from '../../core/work/notices.ts'
import { Changes, type ChangesProps } from './Changes.tsx'
import { nothing } from './sending.ts'

/** Says a batch to the service: at first only to learn what it would do. */
type Press = <M extends Method>(method: M, ...args: Parameters<Methods[M]>) => Promise<Answer<M>>
export type Send = (batch: LoadBatch, press: Press) => Promise<LoadOutcome>

/** What people read before they store it; some of it only they can tell. */
type Shown = ChangesProps['of'] & Pick<LoadOutcome, 'choice'>

interface How {
  title?: string | undefined
  /** What follows beside the rows, in sentences. */
  beside?: readonly string[]
  /** What the person has answered before. */
  meant?: Meant | undefined
}

/**
 * Shows what would change, and lets the person store it or go back. Answers what is meant by it, as far as only the person can say:
 * without such a choice it changes now.
 */
export async function showFirst(
  { choice, ...of }: Shown,
  { title = 'This is what changes', beside = [], meant }: How = {},
): Promise<Meant | undefined> {
  const text = <Changes of={of} beside={beside} />
  if (![of.changes, of.added, of.gone, beside].some(some => some.length)) {
    await ask({ title: 'Nothing would change', text, confirm: 'Back' })
    return undefined
  }
  const storing = { text, confirm: 'Store', cancel: 'Back', firm: true }
  if (choice) return asking.meant(title, choice, { ...storing, value: meant })()
  return (await ask({ title, ...storing })) && 'change'
}

/**
 * Stores a list as somebody has seen it: where something else would happen by then, that is shown again. `inSheet` tells of the
 * rows by the numbers that they have there. Answers what became of them, or would have where the person goes back.
 */
export async function storeSeen(batch: LoadBatch, send: Send, inSheet: (answer: LoadOutcome) => LoadOutcome) {
  const outlooks: Outlook[] = []
  /** What the service answered to the portions that it has taken. */
  const stored = new Map<number, LoadOutcome>()
  /** The marks of what the person has read. */
  const read = new Set<string>()
  let title: string | undefined
  let meant: Meant = 'change'
  const inTurn = (how: (portion: LoadBatch, number: number) => LoadOutcome | Promise<LoadOutcome>) =>
    inPortions({ ...batch, meant }, async (portion, number) => how(portion, number))
  /** Where the task ends between two portions, the rows of the others stay in the sheet. */
  const soFar = async (why: string) => {
    const left = ({ data }: LoadBatch) => ({ ...nothing, refused: data.map((_, at) => ({ row: at + 1, text: why })) })
    return { answer: await inTurn((portion, number) => stored.get(number) ?? left(portion)), isStored: true }
  }
  for (;;) {
    const seen = await inTurn((portion, number) =>
      stored.has(number)
        ? nothing
        : send(portion, async (method, ...args) => {
            const outlook = await outlookOn(method, ...args)
            outlooks[number] = outlook
            return outlook.result
          }),
    )
    const ahead = outlooks.filter((_, number) => !stored.has(number))
    const beside = consequencesIn({ told: ahead.flatMap(each => each.told), owes: ahead.flatMap(each => each.owes) })
    const isRead = ahead.every(({ mark }) => read.has(mark))
    // What is stored already was stored with the former answer.
    const shown = { ...inSheet(seen), ...(stored.size && { choice: undefined }) }
    const answer: Meant | undefined = isRead
      ? meant
      : await showFirst(shown, { title, beside, ...(title && { meant }) })
    if (!answer) return stored.size ? soFar('This was not stored.') : { answer: seen, isStored: false }
    for (const { mark } of ahead) read.add(mark)
    if (answer !== meant) {
      meant = answer
      title = 'So this is what changes'
      continue
    }
    try {
      const told = await inTurn(async (portion, number) => {
        const press: Press = (method, ...args) => callAsSeen(outlooks[number]!, method, ...args)
        const answer = stored.get(number) ?? (await send(portion, press))
        stored.set(number, answer)
        return answer
      })
      return { answer: told, isStored: true }
    } catch (error) {
      const isOvertaken = error instanceof ServiceError && error.outlook
      if (!isOvertaken && stored.size) return soFar(textOf(error))
      if (!isOvertaken) throw error
      read.clear()
      title = 'Something else has been stored since: this is what changes now'
    }
  }
}
