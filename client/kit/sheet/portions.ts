import { atOnce, type LoadBatch, type LoadOutcome } from '../../../contract/sheets/load.ts'

/** Takes a long sheet to the service in portions, and answers as if it were one. */
export async function inPortions(batch: LoadBatch, send: (batch: LoadBatch) => Promise<unknown>): Promise<unknown> {
  const portion = atOnce(batch.dtype)
  if (batch.data.length <= portion) return send(batch)
  const whole = { loaded: 0, passed: 0, refused: [] as LoadOutcome['refused'], repeated: 0 }
  for (let from = 0; from < batch.data.length; from += portion) {
    const rowsOf = <T>(rows: readonly T[]) => rows.slice(from, from + portion)
    const data = rowsOf(batch.data)
    // The service refuses a batch in which no row has an action.
    const told = data.some(([action]) => action)
      ? ((await send({ ...batch, data, ...(batch.was && { was: rowsOf(batch.was) }) })) as LoadOutcome)
      : { loaded: 0, passed: data.length, refused: [] }
    whole.loaded += told.loaded
    whole.passed += told.passed
    whole.repeated += told.repeated ?? 0
    whole.refused.push(...told.refused.map(({ row, text }) => ({ row: from + row, text })))
  }
  return whole
}
