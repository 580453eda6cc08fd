import { formulaSafe } from '../../contract/words.ts'
import { storeFile } from '../core/device/download.ts'
import { inPhone } from '../core/device/index.ts'
import { bringNow } from '../core/navigation/lateCode.ts'

export type Value = string | number

/** Saves rows of values as a file for spreadsheet programs, of the kind that its name says. */
export async function saveRows(name: string, rows: Value[][]) {
  const file = name.endsWith('.xlsx') ? await workbook(rows) : new Blob([csv(rows)], { type: 'text/csv' })
  if (file) await saveFile(name, file)
}

const workbook = async (rows: Value[][]) =>
  (await bringNow(() => import('write-excel-file/universal')))?.default(rows).toBlob()

/** The mark at its beginning says that the letters of all languages may follow. */
export const csv = (rows: Value[][]) => `\ufeff${rows.map(row => row.map(csvCell).join()).join('\r\n')}\r\n`

/**
 * Telephones, long ids, "2-10" and "12/05/2023": spreadsheet programs take such texts for amounts and days, and change them.
 * Of two telephones they make one number. A date like 2026-12-27 is one.
 */
const mistaken = /^(\+?\d{10,}|0\d+|\+?\d+(, ?\+?\d{4,})+|(?!\d{4}-\d\d-\d\d$)\d{1,4}([-/]\d{1,4}){1,2}|\d+e\d+)$/i

function csvCell(value: Value) {
  const text = String(value)
  const safe = typeof value === 'string' && mistaken.test(text) ? `="${text}"` : formulaSafe(text)
  return /[",\r\n]/.test(safe) ? `"${safe.replaceAll('"', '""')}"` : safe
}

export async function saveFile(name: string, content: Blob) {
  if (inPhone) return storeFile(name, content)
  const address = URL.createObjectURL(content)
  Object.assign(document.createElement('a'), { href: address, download: name }).click()
  setTimeout(() => URL.revokeObjectURL(address), 60_000)
}
