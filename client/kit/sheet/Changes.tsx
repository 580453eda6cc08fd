/*
 * Turns the changes of a list into short texts. Cells are grouped first by what becomes of them
 * and then by column, and a group becomes one part whose lead names the column and counts its
 * cells. What needs checking comes first and refused rows last, both unfolded from the start. A
 * part draws nothing for an empty list, so the lists go in unchecked.
 */
import { useSignal } from '@preact/signals'
import type { ComponentChildren } from 'preact'
import type { LoadOutcome, SheetChanges } from '../../../contract/sheets/load.ts'
import { groupBy } from '../../../contract/sums.ts'
import { counted } from '../../../contract/words.ts'
import { ScrollBox } from '../ScrollBox.tsx'

type Change = SheetChanges['changes'][number]

/** What becomes of the cells of a column, the gravest first. */
const fates: { verb: string; isIt: (change: Change) => boolean; said: (change: Change) => string }[] = [
  { verb: 'is emptied', isIt: ({ after }) => after === '', said: ({ before }) => `${before} → nothing` },
  { verb: 'changes', isIt: ({ before }) => before !== '', said: ({ before, after }) => `${before} → ${after}` },
  { verb: 'is new', isIt: () => true, said: ({ after }) => String(after) },
]

export interface ChangesProps {
  of: SheetChanges & Pick<LoadOutcome, 'notes'> & Partial<Pick<LoadOutcome, 'refused'>>
  /** What follows beside the rows, in sentences. */
  beside?: readonly string[]
}

/** What a list changes, for people to read before it counts. */
export function Changes({ of, beside = [] }: ChangesProps) {
  const { changes, added, gone, odd = [], notes = [], refused = [] } = of
  // The first fate that fits wins, so their order matters: a cell that goes from 5 to '' would
  // also pass the test of "changes", but "is emptied" stands before it. The last test accepts
  // whatever is left, so a fate is found for each cell.
  const byFate = groupBy(changes, change => fates.find(({ isIt }) => isIt(change)), fates)
  return (
    <div class="wrap-anywhere grid gap-2">
      <Part lead={<b>Please check</b>} isOpen of={odd} />
      <Part lead={`${counted(gone.length, 'row')} removed`} of={gone} />
      {[...byFate].flatMap(([fate, some]) =>
        [...groupBy(some, ({ column }) => column)].map(([column, cells]) => (
          <Part
            key={fate!.verb + column}
            lead={
              <>
                <b>{column}</b> {fate!.verb} for {cells.length}
              </>
            }
            of={cells.map(cell => `${cell.about}: ${fate!.said(cell)}`)}
          />
        )),
      )}
      <Part lead={counted(added.length, 'new row')} of={added} />
      {[...beside, ...notes].map(text => (
        <p key={text}>{text}</p>
      ))}
      <Part
        lead={<b>{counted(refused.length, 'row')} refused</b>}
        isOpen
        of={refused.map(({ row, text }) => `Row ${row}: ${text}`)}
      />
    </div>
  )
}

interface PartProps {
  lead: ComponentChildren
  of: readonly string[]
  /** All of them show at once. */
  isOpen?: boolean
}

/** The first of several, and a way to the others. */
function Part({ lead, of, isOpen = false }: PartProps) {
  // Follows the browser's own opening and closing through onToggle, so that the items of a long
  // list are in the page just while it is open.
  const shows = useSignal(isOpen)
  // Without texts the lead is left out too, so a count of 0 is not shown. One text stands beside
  // its lead; two or more fold.
  if (of.length < 2)
    return of.length ? (
      <p>
        {lead}: {of[0]}
      </p>
    ) : null
  return (
    <details open={isOpen} onToggle={({ currentTarget }) => (shows.value = currentTarget.open)}>
      <summary class="cursor-pointer">
        {lead}
        {!isOpen && `: ${of[0]} …`}
      </summary>
      {shows.value && (
        <ScrollBox label="All of them" class="mt-1 max-h-60">
          <ul class="grid gap-1 pl-4">
            {of.map((text, place) => (
              <li key={place}>{text}</li>
            ))}
          </ul>
        </ScrollBox>
      )}
    </details>
  )
}
