import type { LoadOutcome } from '../../../contract/setup/load.ts'
import { ScrollBox } from '../ScrollBox.tsx'

export const isOutcome = (answer: unknown): answer is LoadOutcome =>
  typeof answer === 'object' && !!answer && 'refused' in answer

const rows = (count: number) => (count === 1 ? '1 row was' : `${count} rows were`)

export const summaryOf = ({ loaded, passed, refused }: LoadOutcome) =>
  [
    `${rows(loaded)} loaded.`,
    refused.length && `${rows(refused.length)} refused.`,
    passed && `${rows(passed)} passed over for an empty "Check" cell.`,
  ]
    .filter(Boolean)
    .join(' ')

/** Stays under the sheet while people mend the rows that it names. */
export const Outcome = ({ of }: { of: LoadOutcome }) => (
  <div
    role="status"
    class={`alert alert-soft block ${of.refused.length ? 'alert-error' : of.passed ? 'alert-info' : 'alert-success'}`}
  >
    <p class="font-semibold">{summaryOf(of)}</p>
    {of.refused.length > 0 && (
      <ScrollBox label="Refused rows" class="mt-2 max-h-48">
        <ul class="grid gap-1">
          {of.refused.map(({ row, text }) => (
            <li key={row}>
              Row {row}: {text}
            </li>
          ))}
        </ul>
      </ScrollBox>
    )}
  </div>
)
