import { existsSync, readdirSync, renameSync, rmSync, statSync, utimesSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { type Cache, collections } from '../../../contract/collections.ts'
import type { Store } from '../records/store.ts'

/**
 * A file that no record names any more goes. It is set aside at once, where no address finds it, and deleted later: a form
 * that is still open may name it again, and that brings it back.
 */

const day = 86_400_000
/** How long a file stays that is set aside, and one that has yet to be named: what was begun waits on a device for a month. */
const patience = { aside: 2 * day, unsaved: 31 * day }
const aside = '.aside'
/** Stands beside a file that went out with a letter. Its readers open it whenever they like. */
const sent = '.sent'

/** Uploads have ids of this length. The sample's files are the program's own, and stay. */
const isUpload = (id: string) => /^(?!sample-)[\w-]{22}$/.test(id)

/** An id is known by the slash after it, however that is written: as it is, for an address, for markup or for JSON. */
const ids = /[/%&\\](?<=([\w-]{22}).)/g

/** Whatever in a record may be the id of a file. No schema is asked: any text can hold an address. */
function idsIn(value: unknown, found = new Set<string>()) {
  if (typeof value === 'string') {
    if (value.length > 22) for (const [, id] of value.matchAll(ids)) found.add(id!)
  } else if (value && typeof value === 'object' && !ArrayBuffer.isView(value))
    for (const each of Object.values(value)) idsIn(each, found)
  return found
}

export function keepForReaders(folder: string, letter: string) {
  for (const id of idsIn(letter)) if (existsSync(join(folder, id))) writeFileSync(join(folder, id + sent), '')
}

/** Follows the records from now on. Answers the work of deleting what has waited long enough, for once a day. */
export function keepNamedFiles(store: Store, folder: string) {
  const namedBy = new Map<string, Set<string>>()
  const timesNamed = new Map<string, number>()

  /** Answers the ids that the record has come to name, or has ceased to. */
  function note(cache: Cache, recordId: string) {
    const key = `${cache} ${recordId}`
    const [before, now] = [namedBy.get(key) ?? new Set<string>(), idsIn(store.read(cache, recordId))]
    if (now.size) namedBy.set(key, now)
    else namedBy.delete(key)
    const changed = [...before, ...now].filter(id => before.has(id) !== now.has(id))
    for (const id of changed) {
      const times = (timesNamed.get(id) ?? 0) + (now.has(id) ? 1 : -1)
      if (times) timesNamed.set(id, times)
      else timesNamed.delete(id)
    }
    return changed
  }

  function settle(id: string) {
    const file = join(folder, id)
    const [from, to] = timesNamed.has(id) ? [file + aside, file] : [file, file + aside]
    if (!existsSync(from) || (from === file && existsSync(file + sent))) return
    utimesSync(from, new Date(), new Date())
    renameSync(from, to)
  }

  function tidy(name: string) {
    const id = name.replace(aside, '')
    if (timesNamed.has(id)) return settle(id)
    const age = Date.now() - statSync(join(folder, name)).mtimeMs
    if (name === id && age > patience.unsaved) settle(id)
    if (name !== id && age > patience.aside) rmSync(join(folder, name))
  }

  /** A file that can't be moved is no reason to fail a change that is kept already. */
  function forUploads(names: string[], work: (name: string) => void) {
    for (const name of names)
      try {
        if (isUpload(name.replace(aside, ''))) work(name)
      } catch (error) {
        console.error(error)
      }
  }

  for (const cache of Object.keys(collections) as Cache[])
    for (const { _id } of store.matching(cache, {})) note(cache, _id)
  store.onChange(changed => {
    const touched = [...changed].flatMap(([cache, records]) => [...records].flatMap(id => note(cache, id)))
    forUploads(touched, settle)
  })
  return () => forUploads(readdirSync(folder), tidy)
}
