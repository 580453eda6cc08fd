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

/** Each chosen file with the copies that were stored of it. Two files may share a name, but no two copies a directive. */
export function copiesOf(files: readonly StoredFile[]): StoredFile[][] {
  const all: StoredFile[][] = []
  for (const file of files) {
    const isCopy = (other: StoredFile) => other.filename === file.filename && other.directive !== file.directive
    const found = all.find(copies => copies.every(isCopy))
    if (found) found.push(file)
    else all.push([file])
  }
  return all
}
