import { copyFileSync, readdirSync, statSync } from 'node:fs'
import type { StoredFile } from '../../contract/fields.ts'
import type { Directive } from '../../contract/files.ts'
import { addressOf, fileOf, typeOf } from '../core/wire/files.ts'

/** The pictures, documents and videos of the sample school. */
const folder = new URL('./files/', import.meta.url)
const idOf = (filename: string) => `sample-${filename.replace(/\W+/g, '-')}`

/** One of them, as records keep it. */
export const sampleFile = (filename: string, directive: Directive): StoredFile => ({
  src: addressOf(idOf(filename), filename),
  filename,
  type: typeOf(filename),
  size: statSync(new URL(filename, folder)).size,
  directive,
})

export function storeSampleFiles() {
  for (const filename of readdirSync(folder)) copyFileSync(new URL(filename, folder), fileOf(idOf(filename)))
}
