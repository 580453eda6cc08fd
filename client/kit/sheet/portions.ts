import { atOnce, type LoadBatch, type LoadOutcome } from '../../../contract/sheets/load.ts'

/** Takes a long sheet to the service in portions, and answers as if it were one. */
export async function inPortions(batch: LoadBatch, send: (batch: LoadBatch) => Promise<unknown>): Promise<unknown> {
  const portion = atOnce(batch.dtype)
  if (batch.data.length <= portion) return send(batch)
  let loaded = 0
  /** Answers the rows that were refused, by their numbers in the whole. */
  const load = async (places: readonly number[]): Promise<LoadOutcome['refused']> => {
    const rowsOf = <T>(rows: readonly T[]) => places.map(place => rows[place]!)
    const told = (await send({
      ...batch,
      data: rowsOf(batch.data),
      ...(batch.was && { was: rowsOf(batch.was) }),
    })) as LoadOutcome
    loaded += told.loaded
    return told.refused.map(({ row, text }) => ({ row: places[row - 1]! + 1, text }))
  }
  const places = Array.from(batch.data.keys())
  const refused: LoadOutcome['refused'] = []
  for (let from = 0; from < places.length; from += portion)
    refused.push(...(await load(places.slice(from, from + portion))))
  // Two that exchange their numbers may have been in different portions.
  const left = refused.length ? await load(refused.map(({ row }) => row - 1)) : []
  return { loaded, passed: 0, refused: left }
}
