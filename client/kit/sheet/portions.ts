import { atOnce, type LoadBatch, type LoadOutcome } from '../../../contract/sheets/load.ts'

/** Takes a long sheet to the service in portions, and answers as if it were one. */
export async function inPortions(batch: LoadBatch, send: (batch: LoadBatch) => Promise<unknown>): Promise<unknown> {
  const portion = atOnce(batch.dtype)
  if (batch.data.length <= portion) return send(batch)
  const whole = { loaded: 0, passed: 0, refused: [] as LoadOutcome['refused'] }
  for (let from = 0; from < batch.data.length; from += portion) {
    const rowsOf = <T>(rows: readonly T[]) => rows.slice(from, from + portion)
    const told = (await send({
      ...batch,
      data: rowsOf(batch.data),
      ...(batch.was && { was: rowsOf(batch.was) }),
    })) as LoadOutcome
    whole.loaded += told.loaded
    whole.refused.push(...told.refused.map(({ row, text }) => ({ row: from + row, text })))
  }
  return whole
}
