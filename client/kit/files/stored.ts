import type { Look, StoredFile } from '../../../contract/fields.ts'
import { nameIn } from '../../../contract/files.ts'

/** What a field for files keeps: a list of them, one, or only the address of one. */
export type Kept = StoredFile[] | StoredFile | string

export function filesIn(kept: Kept | undefined): StoredFile[] {
  if (!kept) return []
  if (typeof kept === 'string') return [{ src: kept, filename: nameIn(kept) }]
  return Array.isArray(kept) ? kept : [kept]
}

export const kept = (files: StoredFile[], { keeps }: Look): Kept | undefined =>
  keeps === 'files' ? files : keeps === 'file' ? files[0] : files[0]?.src

/** Each chosen file with the copies that were stored of it. */
export const copiesOf = (files: readonly StoredFile[]): StoredFile[][] =>
  [...new Set(files.map(file => file.filename))].map(name => files.filter(file => file.filename === name))
