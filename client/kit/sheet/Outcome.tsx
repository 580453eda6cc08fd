import type { LoadOutcome } from '../../../contract/sheets/load.ts'
import { ScrollBox } from '../ScrollBox.tsx'

/** What became of the rows, with the numbers of those that were refused here or by the service, and that were only taken out. */
export type Told = Omit<LoadOutcome, 'refused'> & { refused: number; takenOut: number }

const rows = (count: number) => (count === 1 ? '1 row was' : `${count} rows were`)

export const stays = (takenOut: number) =>
  takenOut && `${rows(takenOut)} taken out of this sheet alone: what the school has stored of it stays.`

export const summaryOf = ({ loaded, passed, refused, repeated, takenOut }: Told) =>
  [
    `${rows(loaded)} loaded.`,
    refused && `${rows(refused)} refused.`,
    repeated && `${rows(repeated)} passed over for repeating another.`,
    passed && `${rows(passed)} passed over for an empty "Check" cell.`,
    stays(takenOut),
  ]
    .filter(Boolean)
    .join(' ')

/** Stays under the sheet while people mend the rows that it still holds. */
export const Outcome = ({ of, left }: { of: Told; left: LoadOutcome['refused'] }) => (
  <div
    role="status"
    class={`alert alert-soft block ${of.refused ? 'alert-error' : left.length ? 'alert-info' : 'alert-success'}`}
  >
    <p class="font-semibold">{summaryOf(of)}</p>
    {of.notes?.map(note => (
      <p key={note}>{note}</p>
    ))}
    {left.length > 0 && (
      <ScrollBox label="Refused rows" class="mt-2 max-h-48">
        <ul class="grid gap-1">
          {left.map(({ row, text }) => (
            <li key={row}>
              Row {row}: {text}
            </li>
          ))}
        </ul>
      </ScrollBox>
    )}
  </div>
)
