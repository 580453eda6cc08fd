import { isName } from '../../../contract/change.ts'
import { wrong } from '../rights/access.ts'

/** Refuses anything but plain data, so that nothing that a client sends can change a question or an object's nature. */
export function assertPlain(value: unknown, depth = 0): void {
  if (value == null || ['string', 'number', 'boolean'].includes(typeof value)) return
  if (value instanceof Date || value instanceof ArrayBuffer || ArrayBuffer.isView(value)) return
  if (depth > 20 || typeof value !== 'object') throw wrong('This is not plain data.')
  if (Array.isArray(value)) {
    for (const each of value) assertPlain(each, depth + 1)
    return
  }
  if (Object.getPrototypeOf(value) !== Object.prototype) throw wrong('This is not plain data.')
  for (const [key, each] of Object.entries(value)) {
    if (!isName(key)) throw wrong(`A field can't be named ${key}.`)
    assertPlain(each, depth + 1)
  }
}
