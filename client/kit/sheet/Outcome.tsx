import type { LoadOutcome } from '../../../contract/sheets/load.ts'
import { ScrollBox } from '../ScrollBox.tsx'
import { summaryOf } from './sending.ts'

interface Props {
  of: LoadOutcome | undefined
  /** The rows that the sheet still holds for it, by the numbers that they have now. */
  left: LoadOutcome['refused']
}

/** Stays under the sheet while people mend the rows that were not taken. */
export const Outcome = ({ of, left }: Props) =>
  of || left.length ? (
    <div
      role="status"
      class={`alert alert-soft block ${of && !of.refused.length ? (left.length ? 'alert-info' : 'alert-success') : 'alert-error'}`}
    >
      {of && <p class="font-semibold">{summaryOf(of)}</p>}
      {of?.notes?.map(note => (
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
  ) : null
