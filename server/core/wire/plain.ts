import { isName } from '../../../contract/change.ts'
import { wrong } from '../rights/access.ts'

/**
 * Refuses anything but plain data, so that nothing that a client sends can change a question or an object's nature. Answers
 * about how much of it there is, in characters.
 */
export function assertPlain(value: unknown, depth = 0): number {
  if (typeof value === 'string') return value.length
  if (value == null || ['number', 'boolean'].includes(typeof value) || value instanceof Date) return 8
  if (value instanceof ArrayBuffer || ArrayBuffer.isView(value)) return value.byteLength
  if (depth > 20 || typeof value !== 'object') throw wrong('This is not plain data.')
  let size = 0
  if (Array.isArray(value)) {
    for (const each of value) size += assertPlain(each, depth + 1)
    return size
  }
  if (Object.getPrototypeOf(value) !== Object.prototype) throw wrong('This is not plain data.')
  for (const [key, each] of Object.entries(value)) {
    if (!isName(key)) throw wrong(`A field can't be named ${key}.`)
    size += key.length + assertPlain(each, depth + 1)
  }
  return size
}
